import type { User } from '../../../api-v2/admin/User';
import { accountTypes } from '../../../api-v2/head/permissionTables';
import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import { subscribe } from '../../core/bus';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import type { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { ConfigPage } from '../ConfigPage';
import type { Order } from '../Order';
import { AccountFields } from './AccountFields';
import { type Account, copyOf } from './Accounts';
import { CameraPreview } from './CameraPreview';
import { areUsersManaged, describeSubject, isAdministrator, type Subject } from './describeSubject';
import { GroupEditor } from './GroupEditor';

type AccountFormConfig = {
  page: ConfigPage;
  element: HTMLFormElement;
  subscriptions: SubscriptionManager;
  /** The form holds something else than before. */
  onChange: () => void;
};

/** An account with its group, as it is typed. What the recorder has of it stands in `subject`. */
export class AccountForm {
  readonly #page: ConfigPage;
  readonly #element: HTMLElement;
  readonly #fields: AccountFields;
  readonly group: GroupEditor;
  readonly #preview: CameraPreview;
  readonly #texts: Record<'name' | 'note' | 'notice', HTMLElement>;
  readonly #onChange: () => void;
  #subject: Subject = { is: 'nothing' };
  #order: Order<Account> | undefined;

  constructor({ page, element: form, subscriptions, onChange }: AccountFormConfig) {
    this.#page = page;
    this.#element = form;
    this.#onChange = onChange;
    const part = (name: string) => partOf(form, `.${name}`);
    this.#texts = { name: part('accountName'), note: part('accountNote'), notice: part('saveNotice') };
    this.#preview = new CameraPreview(page, subscriptions, part('videoPreviewContainer'));
    this.#fields = new AccountFields({
      page,
      form,
      onInput: () => {
        this.tell('');
        onChange();
      },
    });
    this.group = new GroupEditor({
      page,
      form,
      preview: this.#preview,
      onChange: () => {
        this.tell('');
        this.draw();
      },
    });
    page.whileShown((until) => {
      for (const name of ['serverCamerasUpdated', 'serverTriggersLoaded'] as const) {
        subscribe(name, () => this.draw(), until);
      }
    });
  }

  get subject(): Subject {
    return this.#subject;
  }

  /** The account as the recorder has it, if there is one. */
  get user(): User | undefined {
    return this.#subject.is === 'account' ? this.#subject.user : undefined;
  }

  /** The account as the recorder has it, or has had it until it was gone. */
  get known(): User | undefined {
    return this.#subject.is === 'newAccount' ? this.#subject.former : this.user;
  }

  get username(): string {
    return this.#fields.username;
  }

  get password(): string {
    return this.#fields.password;
  }

  /** The last one about what the form holds. */
  get order(): Order<Account> | undefined {
    return this.#order;
  }

  noteOrder(order: Order<Account>): void {
    this.#order = order;
    this.group.noteOrder(order);
  }

  /** Fills the form anew, and drops what was typed. */
  open(subject: Subject): void {
    this.#order = undefined;
    this.#subject = subject;
    this.#preview.end();
    const { user } = this;
    const username = subject.is === 'newAccount' ? _('New User') : (user?.username ?? '');
    this.#fields.show(username, user?.accountType === accountTypes.local);
    this.tell('');
    if (subject.is === 'newAccount') this.group.chooseUsual();
    else this.group.choose(user?.groupName);
    this.draw();
    // On a narrow screen the form lies beside it.
    if (subject.is !== 'nothing') this.#element.scrollIntoView({ block: 'nearest', inline: 'start' });
    if (subject.is === 'newAccount') this.#fields.selectName();
  }

  /** The recorder has the account in another way now. What was typed stays, and a group that was chosen. */
  renew(user: User): void {
    const isGroupEdited = this.#isGroupEdited;
    if (!this.user) this.#fields.setPasswordStored(user.accountType === accountTypes.local);
    this.#subject = { is: 'account', user };
    if (!isGroupEdited) this.group.choose(user.groupName);
    this.draw();
  }

  /** The recorder has the account no more, so what stands here would make it anew, with another password. */
  becomeNew(former: User): void {
    this.#subject = { is: 'newAccount', accountType: former.accountType, former };
    this.#fields.setPasswordStored(false);
    this.#fields.dropPassword();
    this.draw();
  }

  setGroups(groups: readonly UserGroup[]): void {
    const { user } = this;
    if (user) {
      // An account stays in a group that gets another name.
      const groupName = this.group.nameIn(groups, user.groupName);
      if (groupName !== user.groupName) this.#subject = { is: 'account', user: copyOf(user, { groupName }) };
    }
    this.group.setGroups(groups);
    this.draw();
  }

  /** Says below the form why the recorder has refused it. */
  tell(reason: string): void {
    this.#texts.notice.textContent = reason;
  }

  /** Whether it holds something that would be lost. */
  get isEdited(): boolean {
    const { user } = this;
    if (!user) return this.#subject.is === 'newAccount';
    const { username, isPasswordTyped } = this.#fields;
    return username !== user.username || isPasswordTyped || this.#isGroupEdited;
  }

  /** Whether the account would get another group, or its group other settings. */
  get #isGroupEdited(): boolean {
    const { chosenName, isEdited } = this.group;
    return chosenName !== this.known?.groupName || isEdited;
  }

  get isComplete(): boolean {
    const { username, password, isPasswordConfirmed } = this.#fields;
    const needsPassword =
      this.#subject.is === 'newAccount' && this.#subject.accountType === accountTypes.local;
    const hasPassword = isPasswordConfirmed && (password !== '' || !needsPassword);
    return username.trim() !== '' && hasPassword && this.group.isComplete;
  }

  draw(): void {
    const subject = this.#subject;
    const { user } = this;
    const server = this.#page.system?.server;
    const isLocked = subject.is === 'nothing' || areUsersManaged(server) || user?.isManaged === true;
    const isFixed = isLocked || (user !== undefined && isAdministrator(user));
    const accountType = subject.is === 'newAccount' ? subject.accountType : user?.accountType;
    const isInDirectory = accountType === accountTypes.ldap;
    this.#fields.lock(isFixed || isInDirectory, isLocked || isInDirectory);
    this.group.draw(isFixed);
    const { name, note } = describeSubject(subject, server);
    this.#texts.name.textContent = name;
    this.#texts.note.textContent = note;
    this.#onChange();
  }
}
