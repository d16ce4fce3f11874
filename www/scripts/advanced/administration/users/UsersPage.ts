import { User } from '../../../api-v2/admin/User';
import { accountTypes, serverManagementFeatures } from '../../../api-v2/head/permissionTables';
import type { ResponseStatus } from '../../../api-v2/ResponseStatus';
import { subscribe } from '../../core/bus';
import { _ } from '../../core/texts';
import { askToConfirm } from '../../kit/modal/askToConfirm';
import { showAlert } from '../../kit/modal/showAlert';
import { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { ConfigPage } from '../ConfigPage';
import { FormEdit } from '../FormEdit';
import { outcomeOf, tellOfFailure } from '../outcome';
import { AccountFields } from './AccountFields';
import { AccountList } from './AccountList';
import { Accounts, copyOf } from './Accounts';
import { CameraPreview } from './CameraPreview';
import { describeSubject, isAdministrator, type Subject } from './describeSubject';
import { FollowUps } from './FollowUps';
import { GroupEditor } from './GroupEditor';
import { partOf } from './partOf';

/** The last change of an account that this page has sent. What it becomes is missing where it was deleted. */
type OwnChange = { readonly username: string; readonly becomes?: User };

type Change = {
  own?: OwnChange;
  send: (callback: (status: ResponseStatus) => void) => void;
  onConfirmed: () => void;
  failureText: string;
};

const NOTHING: Subject = { is: 'nothing' };

/** Lists the accounts of a system, and creates, changes and deletes them together with their groups. */
export class UsersPage {
  readonly #page: ConfigPage;
  readonly #accounts: Accounts;
  readonly #list: AccountList;
  readonly #account: AccountFields;
  readonly #group: GroupEditor;
  readonly #preview: CameraPreview;
  readonly #edit: FormEdit;
  readonly #followUps: FollowUps;
  readonly #buttons: Record<'new' | 'delete' | 'apply' | 'cancel', HTMLButtonElement>;
  readonly #texts: Record<'name' | 'note' | 'notice', HTMLElement>;
  #subject: Subject = NOTHING;
  /** Another one each time that the form is filled anew: an answer touches only the form that has asked. */
  #filling = Symbol('filling');
  #own: OwnChange | undefined;

  constructor(page: ConfigPage) {
    this.#page = page;
    const { container, ending } = page;
    const column = partOf(container, '.column1', HTMLElement);
    const form = partOf(container, '.userConfig', HTMLFormElement);
    const button = (name: string, onClick?: () => void) => {
      const element = partOf(container, `button.${name}`, HTMLButtonElement);
      if (onClick) element.addEventListener('click', onClick);
      return element;
    };
    this.#buttons = {
      new: button('new', () => this.#openNew()),
      delete: button('delete', () => this.#askToDelete()),
      apply: button('apply'), // it submits the form, and so does the Enter key
      cancel: button('cancel', () => this.#cancel()),
    };
    form.addEventListener('submit', (event) => {
      event.preventDefault();
      if (!this.#buttons.apply.disabled) this.#apply();
    });
    const text = (name: string) => partOf(form, `.${name}`, HTMLElement);
    this.#texts = { name: text('accountName'), note: text('accountNote'), notice: text('saveNotice') };

    const subscriptions = new SubscriptionManager(ending);
    const onInput = () => {
      this.#texts.notice.textContent = '';
      this.#draw();
    };
    this.#preview = new CameraPreview(page, subscriptions, text('videoPreviewContainer'));
    this.#account = new AccountFields({ form, onInput });
    this.#group = new GroupEditor({ page, form, preview: this.#preview, onChange: onInput });
    this.#followUps = new FollowUps(ending);
    this.#list = new AccountList({
      column,
      onChoose: ({ username }) => this.#leaveFor(username),
      onFilter: () => this.#drawButtons(),
    });
    this.#edit = new FormEdit({ page, locked: [column, form], onState: () => undefined });

    page.whileShown((until) => {
      subscribe('serverCamerasUpdated', ({ id }) => void (id === page.systemId && this.#draw()), until);
      until.addEventListener('abort', () => this.#open(NOTHING), { once: true });
      this.#open(NOTHING);
    });
    this.#accounts = new Accounts({
      page,
      subscriptions,
      onUsers: (users) => {
        this.#list.showUsers(users);
        this.#followSubject();
      },
      onGroups: (groups) => {
        const isEdited = this.#isEdited();
        this.#group.setGroups(groups);
        if (this.#subject.is === 'account' && !isEdited) this.#group.choose(this.#subject.user.groupName);
        this.#draw();
      },
      onOnline: (names) => this.#list.showOnline(names),
      onFailure: () => this.#list.tellOfFailure(),
    });
  }

  /** Fills the form anew, and drops what was typed. */
  #open(subject: Subject): void {
    this.#filling = Symbol('filling');
    this.#subject = subject;
    this.#texts.notice.textContent = '';
    this.#preview.end();
    const user = subject.is === 'account' ? subject.user : undefined;
    const name = subject.is === 'newAccount' ? _('New User') : (user?.username ?? '');
    this.#account.show(name, user?.accountType === accountTypes.local);
    if (subject.is === 'newAccount') this.#group.chooseUsual();
    else this.#group.choose(user?.groupName);
    this.#list.select(user?.username);
    this.#draw();
  }

  #openNew(): void {
    this.#open({ is: 'newAccount', accountType: accountTypes.local });
    this.#account.selectName();
  }

  #leaveFor(username: string): void {
    const open = () => {
      const user = this.#accounts.find(username);
      if (user) this.#open({ is: 'account', user });
    };
    if (this.#isEdited()) this.#ask(_('You have unsaved changes. Continue?'), open);
    else open();
  }

  /** An account is shown again as the recorder has it. */
  #cancel(): void {
    this.#open(this.#subject.is === 'account' ? this.#subject : NOTHING);
  }

  #ask(question: string, onConfirm: () => void): void {
    askToConfirm(question, onConfirm, undefined, {
      confirmText: _('Yes'),
      cancelText: _('No'),
      until: this.#page.ending,
    });
  }

  #askToDelete(): void {
    if (this.#subject.is !== 'account') return;
    const { username } = this.#subject.user;
    this.#ask(_('This will permanently delete this user account. Continue?'), () => {
      const user = this.#accounts.find(username);
      if (!user) return;
      this.#followUps.drop(username);
      this.#save({
        own: { username },
        send: (callback) => user.deleteUser(callback),
        onConfirmed: () => this.#accounts.confirm({ before: user }),
        failureText: _('Error in deleting user account.'),
      });
    });
  }

  #apply(): void {
    const filling = this.#filling;
    const { loaded, areSettingsEdited } = this.#group;
    const isShared = this.#others().some(({ groupName }) => groupName === loaded?.name);
    const send = () => {
      if (filling !== this.#filling) return;
      if (this.#others().some(({ username }) => username === this.#account.username)) {
        const text = _(
          'This Tandrel username already exists. Please choose a different username before continuing.',
        );
        showAlert(text, _('Error'));
      } else if (this.#group.isNameTaken) showAlert(_('This user group already exists.'), _('Error'));
      else if (this.#subject.is === 'account') this.#update(this.#subject.user);
      else if (this.#subject.is === 'newAccount') this.#add(this.#subject.accountType);
    };
    if (!isShared || !areSettingsEdited) send();
    else this.#ask(_('This will change permissions or privileges for other custom users. Continue?'), send);
  }

  #others(): User[] {
    return this.#accounts.others(this.#subject.is === 'account' ? this.#subject.user.username : undefined);
  }

  #update(user: User): void {
    const { loaded: groupBefore, edited: group } = this.#group;
    if (!group) return;
    const { username, password } = this.#account;
    const changed = copyOf(user, { username, groupName: group.name });
    const filling = this.#filling;
    this.#followUps.drop(user.username, groupBefore?.name);
    this.#save({
      own: { username: user.username, becomes: changed },
      send: (callback) => changed.update(callback, group, password),
      onConfirmed: () => {
        if (filling === this.#filling) this.#open({ is: 'account', user: changed });
        this.#accounts.confirm({ before: user, after: changed, groupBefore, group });
      },
      failureText: _('Error updating user account.'),
    });
  }

  #add(accountType: number): void {
    const { server } = this.#page.system ?? {};
    const { loaded: groupBefore, edited: group, isEdited: isGroupEdited } = this.#group;
    if (!server || !group) return;
    const { username, password } = this.#account;
    const user = new User(server, username, group.name, accountType);
    const filling = this.#filling;
    this.#followUps.drop(username, groupBefore?.name);
    this.#save({
      send: (callback) => server.addUser(callback, group, user, password),
      onConfirmed: () => {
        if (filling === this.#filling) this.#open(NOTHING);
        this.#accounts.confirm({ after: user, groupBefore, group });
        if (!isGroupEdited) return;
        this.#followUps.plan(username, group.name, () =>
          user.update(
            (status) => {
              if (this.#page.ending.aborted) return;
              if (!status.success) tellOfFailure(status, _('Error updating user account.'));
              this.#accounts.readAgain();
            },
            group,
            password,
          ),
        );
      },
      failureText: _('Error adding user account.'),
    });
  }

  #save({ own, send, ...change }: Change): void {
    const filling = this.#filling;
    this.#own = own;
    this.#edit.save({
      ...change,
      send: (callback) =>
        send((status) => {
          callback(status);
          if (this.#page.ending.aborted) return;
          if (outcomeOf(status) === 'refused') {
            if (filling === this.#filling) {
              this.#texts.notice.textContent = `${_('Not saved.')} ${status.errorText}`;
            }
            this.#accounts.readAgain(); // a browser that has sent it twice hears what came of the second time
          }
          this.#followSubject();
          this.#draw();
        }),
      readAgain: () => this.#accounts.readAgain(),
    });
  }

  /** Notes what has become of the account in the form. What this page has done itself is no news. */
  #followSubject(): void {
    if (this.#subject.is !== 'account' || this.#edit.state === 'sending') return;
    const { user } = this.#subject;
    const own = this.#own?.username === user.username ? this.#own : undefined;
    const found = this.#accounts.find(user.username) ?? this.#accounts.find(own?.becomes?.username);
    if (found === user) return;
    if (found) {
      this.#subject = { is: 'account', user: found };
      this.#list.select(found.username);
      this.#draw();
      const isNews = found.groupName !== user.groupName && found.groupName !== own?.becomes?.groupName;
      if (isNews) this.#tellOfOtherGroup();
    } else if (own && !own.becomes) this.#open(NOTHING);
    else this.#tellOfLoss(user);
  }

  #tellOfOtherGroup(): void {
    const filling = this.#filling;
    const text = _("This account's user group has changed. Click OK to abandon changes.");
    showAlert(text, _('Error'), () => void (filling === this.#filling && this.#open(NOTHING)));
  }

  /** The form stays as it is, and makes the account anew. */
  #tellOfLoss({ accountType }: User): void {
    this.#subject = { is: 'newAccount', accountType };
    this.#account.emptyPasswords(false);
    this.#list.select(undefined);
    this.#draw();
    const text = _('This account no longer exists. You will be re-creating it. Click OK to continue.');
    showAlert(text, _('Confirm'));
  }

  get #isManagedElsewhere(): boolean {
    const features = this.#page.system?.server.managedFeatures ?? [];
    return features.includes(serverManagementFeatures.users);
  }

  #isEdited(): boolean {
    if (this.#subject.is !== 'account') return this.#subject.is === 'newAccount';
    const { username, groupName } = this.#subject.user;
    const { loaded, edited, isEdited } = this.#group;
    const isRegrouped = edited !== undefined && loaded?.name !== groupName;
    return this.#account.username !== username || this.#account.isPasswordTyped || isRegrouped || isEdited;
  }

  #isComplete(): boolean {
    const { username, password, isPasswordConfirmed } = this.#account;
    const needsPassword =
      this.#subject.is === 'newAccount' && this.#subject.accountType === accountTypes.local;
    const hasPassword = isPasswordConfirmed && (password !== '' || !needsPassword);
    return username.trim() !== '' && hasPassword && this.#group.isComplete;
  }

  #draw(): void {
    const subject = this.#subject;
    const user = subject.is === 'account' ? subject.user : undefined;
    const isLocked = subject.is === 'nothing' || this.#isManagedElsewhere || user?.isManaged === true;
    const isFixed = isLocked || (user !== undefined && isAdministrator(user));
    const accountType = subject.is === 'newAccount' ? subject.accountType : user?.accountType;
    const isInDirectory = accountType === accountTypes.ldap;
    this.#account.lock(isFixed || isInDirectory, isLocked || isInDirectory);
    this.#group.draw(isFixed);
    const { name, note } = describeSubject(subject, this.#page.system?.server, this.#isManagedElsewhere);
    this.#texts.name.textContent = name;
    this.#texts.note.textContent = note;
    this.#edit.setEdited(this.#isEdited());
    this.#drawButtons();
  }

  #drawButtons(): void {
    const subject = this.#subject;
    const user = subject.is === 'account' ? subject.user : undefined;
    const isSeen = user === undefined || this.#list.isSeen(user.username);
    const canDelete = user !== undefined && !isAdministrator(user) && !user.isManaged;
    const isOff = this.#isManagedElsewhere;
    this.#buttons.new.disabled = isOff;
    this.#buttons.delete.disabled = isOff || !isSeen || !canDelete;
    this.#buttons.cancel.disabled = isOff || !isSeen || subject.is === 'nothing';
    this.#buttons.apply.disabled = isOff || !isSeen || !this.#isEdited() || !this.#isComplete();
  }
}
