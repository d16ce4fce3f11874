import { User } from '../../../api-v2/admin/User';
import { accountTypes } from '../../../api-v2/head/permissionTables';
import type { ResponseStatus } from '../../../api-v2/ResponseStatus';
import { _ } from '../../core/texts';
import { askToConfirm } from '../../kit/modal/askToConfirm';
import { showAlert } from '../../kit/modal/showAlert';
import { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { ConfigPage } from '../ConfigPage';
import { FormEdit } from '../FormEdit';
import { describeFailure, outcomeOf } from '../outcome';
import { partOf } from '../partOf';
import { AccountForm } from './AccountForm';
import { AccountList } from './AccountList';
import { Accounts, copyOf } from './Accounts';
import { areUsersManaged, isAdministrator } from './describeSubject';

/** Milliseconds in which a recorder has stored a new account with its group. */
const STORING_TIME = 1000;

/** The last change of an account that this page has sent. What it becomes is missing where it was deleted. */
type OwnChange = { readonly username: string; readonly becomes?: User };

type Change = {
  own?: OwnChange;
  send: (callback: (status: ResponseStatus) => void) => void;
  onConfirmed: () => void;
  failureText: string;
};

/** Lists the accounts of a system, and creates, changes and deletes them together with their groups. */
export class UsersPage {
  readonly #page: ConfigPage;
  readonly #accounts: Accounts;
  readonly #list: AccountList;
  readonly #form: AccountForm;
  readonly #edit: FormEdit;
  readonly #buttons: Record<'new' | 'delete' | 'apply' | 'cancel', HTMLButtonElement>;
  #own: OwnChange | undefined;
  /** Takes back what the user is asked, or has asked for, about an account that has become another one. */
  #asking = new AbortController();

  constructor(page: ConfigPage) {
    this.#page = page;
    const { container, ending } = page;
    const column = partOf(container, '.column1');
    const element = partOf(container, '.userConfig', HTMLFormElement);
    const subscriptions = new SubscriptionManager(ending);
    this.#buttons = this.#findButtons(element);
    this.#list = new AccountList({
      column,
      onChoose: ({ username }) => this.#leaveFor(username),
      onFilter: () => this.#drawButtons(),
    });
    this.#edit = new FormEdit({ page, locked: [column, element], onState: () => undefined });
    this.#form = new AccountForm({ page, element, subscriptions, onChange: () => this.#onFormChange() });
    page.whileShown((until) => {
      this.#form.draw();
      until.addEventListener('abort', () => this.#form.open({ is: 'nothing' }), { once: true });
    });
    this.#accounts = new Accounts({
      page,
      subscriptions,
      onUsers: (users) => {
        this.#list.showUsers(users);
        this.#followAccount();
      },
      onGroups: (groups) => this.#form.setGroups(groups),
      onOnline: (names) => this.#list.showOnline(names),
      onFailure: () => this.#list.tellOfFailure(),
    });
  }

  #findButtons(form: HTMLFormElement) {
    const button = (name: string, onClick?: () => void) => {
      const element = partOf(this.#page.container, `button.${name}`, HTMLButtonElement);
      if (onClick) element.addEventListener('click', onClick);
      return element;
    };
    form.addEventListener('submit', (event) => {
      event.preventDefault();
      if (!this.#buttons.apply.disabled) this.#apply();
    });
    return {
      new: button('new', () => this.#form.open({ is: 'newAccount', accountType: accountTypes.local })),
      delete: button('delete', () => this.#askToDelete()),
      apply: button('apply'), // it submits the form, and so does the Enter key
      cancel: button('cancel', () => this.#cancel()),
    };
  }

  #onFormChange(): void {
    this.#list.select(this.#form.user?.username);
    this.#edit.setEdited(this.#form.isEdited);
    this.#drawButtons();
  }

  /** An account that the filter hides is neither changed nor deleted. */
  #drawButtons(): void {
    const { user, subject, isEdited, isComplete } = this.#form;
    const isOff = areUsersManaged(this.#page.system?.server);
    const isOutOfReach = isOff || (user !== undefined && !this.#list.isSeen(user.username));
    const canBeDeleted = user !== undefined && !isAdministrator(user) && !user.isManaged;
    this.#buttons.new.disabled = isOff;
    this.#buttons.delete.disabled = isOutOfReach || !canBeDeleted;
    this.#buttons.cancel.disabled = isOutOfReach || subject.is === 'nothing';
    this.#buttons.apply.disabled = isOutOfReach || !isEdited || !isComplete;
  }

  #leaveFor(username: string): void {
    const open = () => {
      const user = this.#accounts.find(username);
      if (user) this.#form.open({ is: 'account', user });
    };
    if (this.#form.isEdited) this.#ask(_('You have unsaved changes. Continue?'), open);
    else open();
  }

  /** An account is shown again as the recorder has it. */
  #cancel(): void {
    const { subject } = this.#form;
    this.#form.open(subject.is === 'account' ? subject : { is: 'nothing' });
  }

  #ask(question: string, onConfirm: () => void): void {
    this.#asking = new AbortController();
    askToConfirm(question, onConfirm, undefined, {
      confirmText: _('Yes'),
      cancelText: _('No'),
      until: AbortSignal.any([this.#asking.signal, this.#page.ending]),
    });
  }

  #askToDelete(): void {
    const username = this.#form.user?.username;
    this.#ask(_('This will permanently delete this user account. Continue?'), () => {
      const user = this.#accounts.find(username);
      if (!user) return; // somebody else was faster
      this.#save({
        own: { username: user.username },
        send: (callback) => user.deleteUser(callback),
        onConfirmed: () => this.#accounts.confirm({ before: user }),
        failureText: _('Error in deleting user account.'),
      });
    });
  }

  /** @param isAgreed whether the user has been asked about the others of the group */
  #apply(isAgreed = false): void {
    const form = this.#form;
    const { filling, user } = form;
    const isForOthers = () => !isAgreed && form.group.areSettingsEdited && this.#isGroupShared;
    if (isForOthers()) {
      const text = _('This will change permissions or privileges for other custom users. Continue?');
      this.#ask(text, () => filling === form.filling && this.#apply(true));
      return;
    }
    this.#asking = new AbortController();
    const { signal } = this.#asking;
    const failureText = user ? _('Error updating user account.') : _('Error adding user account.');
    void this.#edit.merge({
      read: () => this.#accounts.readAgain(),
      failureText: `${failureText}\n${_('The users could not be loaded.')}`,
      onMerged: () => {
        this.#onFormChange();
        if (signal.aborted || filling !== form.filling) return; // and the user has been told why
        if (isForOthers()) this.#apply();
        else if (form.isComplete) this.#send();
        else showAlert(failureText); // the chosen group is gone
      },
    });
  }

  get #isGroupShared(): boolean {
    const { user, group } = this.#form;
    return this.#accounts.others(user?.username).some(({ groupName }) => groupName === group.loaded?.name);
  }

  #send(): void {
    const { user, username, subject, group } = this.#form;
    if (this.#accounts.others(user?.username).some((other) => other.username === username)) {
      const text = _(
        'This Tandrel username already exists. Please choose a different username before continuing.',
      );
      showAlert(text, _('Error'));
    } else if (group.isNameTaken) showAlert(_('This user group already exists.'), _('Error'));
    else if (user) this.#update(user);
    else if (subject.is === 'newAccount') this.#add(subject.accountType);
  }

  #update(user: User): void {
    const { filling, username, password } = this.#form;
    const { loaded: groupBefore, edited: group } = this.#form.group;
    if (!group) return;
    const changed = copyOf(user, { username, groupName: group.name });
    this.#save({
      own: { username: user.username, becomes: changed },
      send: (callback) => changed.update(callback, group, password),
      onConfirmed: () => {
        if (filling === this.#form.filling) this.#form.open({ is: 'account', user: changed });
        this.#accounts.confirm({ before: user, after: changed, groupBefore, group });
      },
      failureText: _('Error updating user account.'),
    });
  }

  #add(accountType: number): void {
    const { server } = this.#page.system ?? {};
    const { filling, username, password } = this.#form;
    const { loaded: groupBefore, edited: group, isEdited: isGroupEdited, edit } = this.#form.group;
    if (!server || !group) return;
    const user = new User(server, username, group.name, accountType);
    this.#save({
      send: (callback) => server.addUser(callback, group, user, password),
      onConfirmed: () => {
        if (filling === this.#form.filling) this.#form.open({ is: 'nothing' });
        this.#accounts.confirm({ after: user, groupBefore, group });
        if (!isGroupEdited) return;
        this.#sendAgain((callback) => {
          if (!groupBefore) return user.update(callback, group, password);
          server.getUserGroups((status, groups = []) => {
            const held = groups.find(({ name }) => name === group.name);
            if (status.success) user.update(callback, held ? edit(held) : group, password);
            else callback(status);
          });
        });
      },
      failureText: _('Error adding user account.'),
    });
  }

  /**
   * A recorder takes all settings of a group only when it has stored the group and the new account. Until then the page stays
   * locked: whatever was changed in the meantime would be undone.
   */
  #sendAgain(send: Change['send']): void {
    this.#save({
      send: (callback) => {
        const timer = setTimeout(() => send(callback), STORING_TIME);
        this.#page.ending.addEventListener('abort', () => clearTimeout(timer), { once: true });
      },
      onConfirmed: () => this.#accounts.readAgain(),
      failureText: _('Error updating user account.'),
    });
  }

  #save({ own, send, ...change }: Change): void {
    const { filling } = this.#form;
    this.#own = own;
    this.#edit.save({
      ...change,
      send: (callback) =>
        send((status) => {
          callback(status);
          if (this.#page.ending.aborted) return;
          if (outcomeOf(status) === 'refused') {
            if (filling === this.#form.filling) this.#form.tell(describeFailure(status, change.failureText));
            this.#accounts.readAgain(); // a browser that has sent it twice hears what came of the second time
          }
          this.#followAccount();
          this.#onFormChange();
        }),
      readAgain: () => this.#accounts.readAgain(),
    });
  }

  /** Notes what has become of the account in the form. What this page has done itself is no news. */
  #followAccount(): void {
    const { user } = this.#form;
    if (!user || this.#edit.state === 'sending') return;
    const own = this.#own?.username === user.username ? this.#own : undefined;
    const found = this.#accounts.find(user.username) ?? this.#accounts.find(own?.becomes?.username);
    if (found === user) return;
    if (!found && own && !own.becomes) this.#form.open({ is: 'nothing' });
    else if (!found) {
      this.#asking.abort();
      this.#form.becomeNew(user);
      const text = _('This account no longer exists. You will be re-creating it. Click OK to continue.');
      showAlert(text, _('Confirm'));
    } else {
      this.#form.renew(found);
      const isOther = found.groupName !== user.groupName && found.groupName !== own?.becomes?.groupName;
      if (isOther) this.#tellOfOtherGroup();
    }
  }

  #tellOfOtherGroup(): void {
    this.#asking.abort();
    const { filling } = this.#form;
    const text = _("This account's user group has changed. Click OK to abandon changes.");
    showAlert(text, _('Error'), () => {
      if (filling === this.#form.filling) this.#form.open({ is: 'nothing' });
    });
  }
}
