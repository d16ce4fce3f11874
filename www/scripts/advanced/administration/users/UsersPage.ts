/*
 * Keeps a list of accounts and a form for one of them in step, and sends what is changed in the
 * form to the recorder. Changes of the form run through #onFormChange, which sets the selected
 * row, the edited state and the buttons. Submitting leads from #apply through its questions and a
 * fresh reading to #send, then to #update or #add, and on to #save; deleting joins that path at
 * #save. News from the accounts reaches the form through #follow, which holds back while a change
 * is being sent. The controller in #asking is shared by questions and by a running #apply, so
 * aborting it stops both.
 */
import { User } from '../../../api-v2/admin/User';
import { accountTypes } from '../../../api-v2/head/permissionTables';
import { ResponseStatus } from '../../../api-v2/ResponseStatus';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import { askYesOrNo } from '../../kit/modal/askYesOrNo';
import { showAlert } from '../../kit/modal/showAlert';
import { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { ConfigPage } from '../ConfigPage';
import { type Change, FormEdit, type Step } from '../FormEdit';
import { Order } from '../Order';
import { describeSource, describeUnread, tellOfFailure } from '../outcome';
import { settleFocus } from '../settleFocus';
import { AccountForm } from './AccountForm';
import { AccountList } from './AccountList';
import { type Account, Accounts, copyOf } from './Accounts';
import { areUsersManaged, isAdministrator } from './describeSubject';
import { findOwn } from './findOwn';
import { followAccount } from './followAccount';
import { privilegesOf } from './groupRights';

/** Lists the accounts of a system, and creates, changes and deletes them together with their groups. */
export class UsersPage {
  readonly #page: ConfigPage;
  readonly #accounts: Accounts;
  readonly #list: AccountList;
  readonly #form: AccountForm;
  readonly #edit: FormEdit;
  readonly #buttons: Record<'new' | 'delete' | 'apply' | 'cancel', HTMLButtonElement>;
  /** Takes back what the user is asked, or has asked for, about an account that has become another one. */
  #asking = new AbortController();
  /** There since the user was told that the account is gone, until it has come back. */
  #loss: AbortController | undefined;

  constructor(page: ConfigPage) {
    this.#page = page;
    const { container, ending } = page;
    const column = partOf(container, '.column1');
    const element = partOf(container, '.userConfig', HTMLFormElement);
    const subscriptions = new SubscriptionManager(ending);
    this.#buttons = this.#findButtons(element);
    this.#list = new AccountList({
      column,
      onChoose: ({ username }) =>
        this.#leaveFor(() => {
          // Looked up when the form may be left, not when the row was pressed. The question about
          // unsaved changes can stay open while the accounts change, and an account that has gone
          // by then isn't opened.
          const user = this.#accounts.find(username);
          if (user) this.#form.open({ is: 'account', user });
        }),
      onFilter: () => this.#drawButtons(),
    });
    this.#edit = new FormEdit({
      page,
      // An account that is being renamed goes by its stored name until the change is confirmed.
      // The typed name stands in just where there is no account yet.
      subject: () => this.#form.user?.username ?? this.#form.username,
      locked: [column, element],
      onSettled: () => this.#follow(),
      onRefused: (reason) => this.#form.tell(reason),
    });
    this.#form = new AccountForm({ page, element, subscriptions, onChange: () => this.#onFormChange() });
    page.whileShown((until) => {
      this.#form.draw();
      // The field is read when the page is left, so this reaches the controller of that moment and
      // not the one that was there when the page was shown.
      until.addEventListener('abort', () => this.#asking.abort(), { once: true });
    });
    this.#accounts = new Accounts({
      page,
      subscriptions,
      onUsers: (users) => {
        // The list comes first. Following can change the form, and #onFormChange then selects a
        // row and asks the list whether the account is seen, which has to be answered from the new
        // users.
        this.#list.showUsers(users);
        this.#follow();
      },
      onGroups: () => this.#follow(),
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
      // Without this the browser would submit the form itself and leave the page.
      event.preventDefault();
      if (!this.#buttons.apply.disabled) this.#apply();
    });
    return {
      new: button('new', () =>
        this.#leaveFor(() => this.#form.open({ is: 'newAccount', accountType: accountTypes.local })),
      ),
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
    // With a new account there is no stored user and so no row to hide, and the filter doesn't
    // matter. Then just the management of the whole system can put the form out of reach.
    const isOutOfReach = isOff || (user !== undefined && !this.#list.isSeen(user.username));
    const canBeDeleted = user !== undefined && !isAdministrator(user) && !user.isManaged;
    // A blank new account can't be started from another one. A form that was refilled from a lost
    // account has a former one, and from there the button still leads to an empty form.
    this.#buttons.new.disabled = isOff || (subject.is === 'newAccount' && !subject.former);
    this.#buttons.delete.disabled = isOutOfReach || !canBeDeleted;
    this.#buttons.cancel.disabled = isOutOfReach || subject.is === 'nothing';
    this.#buttons.apply.disabled = isOutOfReach || !isEdited || !isComplete;
  }

  #leaveFor(open: () => void): void {
    if (this.#form.isEdited) this.#ask(_('You have unsaved changes. Continue?'), open);
    else open();
  }

  /** An account is shown again as the recorder has it. */
  #cancel(): void {
    const { subject } = this.#form;
    this.#form.open(subject.is === 'account' ? subject : { is: 'nothing' });
  }

  #ask(question: string, onConfirm: () => void): void {
    // An aborted signal stays aborted. If a controller were used again after #tellOfLoss, the next
    // question would be withdrawn from the start.
    this.#asking = new AbortController();
    askYesOrNo(question, onConfirm, this.#asking.signal);
  }

  #askToDelete(): void {
    const { user: asked } = this.#form;
    if (!asked) return;
    const { username } = asked;
    const note =
      this.#own.accounts.length > 1
        ? _('You may be logged in with this account.')
        : _('You are logged in with this account.');
    const text = _('This will permanently delete this user account. Continue?');
    // For the user's own account this gives four lines: name, note, an empty line and the
    // question. For other accounts the note is left out, and three remain.
    this.#ask([username, ...(this.#isOwn(asked) ? [note] : []), '', text].join('\n'), () => {
      const user = this.#accounts.find(username);
      if (!user) return; // somebody else was faster
      const order = new Order<Account>({});
      // First comes what is there before the order, then what is there after it: here the account,
      // and then nothing. #update and #add fill the same two places.
      this.#accounts.expect(order, { user }, {});
      this.#save({
        order,
        send: (callback) => user.deleteUser(callback),
        onConfirmed: () => this.#form.open({ is: 'nothing' }),
        failureText: _('Error in deleting user account.'),
      });
    });
  }

  /** @param agreed the questions to which the user has said yes */
  #apply(agreed: readonly string[] = []): void {
    const page = this.#page;
    const form = this.#form;
    const accounts = this.#accounts;
    const { user } = form;
    // The questions are worked out anew at each call, from the form and the accounts as they are
    // then. With two of them, #apply([]) asks the first, a yes calls #apply with that one, which
    // asks the second, and the next call finds none left and goes on to the reading.
    const findQuestion = () => this.#questions.find((text) => !agreed.includes(text));
    const question = findQuestion();
    if (question) {
      this.#ask(question, () => this.#apply([...agreed, question]));
      return;
    }
    this.#asking = new AbortController();
    // Kept for onMerged, because the field may hold another controller by then. If the account is
    // lost or moved to another group during the reading, or the page is left, this signal is
    // aborted and nothing is sent.
    const { signal } = this.#asking;
    const { source } = this.#edit;
    const failureText = user ? _('Error updating user account.') : _('Error adding user account.');
    void this.#edit.merge({
      async read() {
        await form.order?.untilStored(); // without an answer, the recorder may have all of it already
        return accounts.readAgain({ user, group: form.group.loaded });
      },
      failureText,
      unreadText: _('The users could not be loaded.'),
      onMerged: () => {
        this.#onFormChange();
        if (signal.aborted) return; // and the user has been told why
        // The reading may have raised a question that wasn't there before, for instance because
        // another account has joined the group. It is then asked, and a yes reads everything once
        // more before sending.
        const isAsking = findQuestion() !== undefined;
        if (isAsking && page.isSeen) this.#apply(agreed);
        else if (!isAsking && form.isComplete) this.#send();
        else showAlert(`${source}\n${failureText}`); // nobody would see the question, or the chosen group is gone
      },
    });
  }

  /** What the user has to agree to before the form is sent. */
  get #questions(): string[] {
    // The account in the form doesn't count as sharing its own group. For a new account, one
    // member of the chosen group is enough. Without a loaded group the name to compare is
    // undefined, so no named group matches.
    const { user, group } = this.#form;
    const isGroupShared = this.#accounts
      .others(user?.username)
      .some(({ groupName }) => groupName === group.loaded?.name);
    const questions: string[] = [];
    if (group.areSettingsEdited && isGroupShared) {
      questions.push(_('This will change permissions or privileges for other custom users. Continue?'));
    }
    if (this.#takesOwnRights) {
      questions.push(
        this.#own.accounts.length > 1
          ? _('This may take rights from your own account. You may be unable to give them back. Continue?')
          : _('This takes rights from your own account. You may be unable to give them back. Continue?'),
      );
    }
    return questions;
  }

  get #own() {
    return findOwn(this.#page.system?.server, this.#accounts);
  }

  /** Whether the user is, or may be, logged in with an account. */
  #isOwn(user: User | undefined): boolean {
    return this.#own.accounts.some(({ username }) => username === user?.username);
  }

  /** Whether the user would lose rights of their own. Nobody can give what they don't have. */
  get #takesOwnRights(): boolean {
    const { user, group } = this.#form;
    const { group: own } = this.#own;
    // Editing somebody else's account can also cost the user rights, if both are in the same
    // group. Hence the second test by the name of the group.
    if (!own || !group.edited || !(this.#isOwn(user) || group.loaded?.name === own.name)) return false;
    const left = privilegesOf(group.edited);
    // If the own group has the privileges a, b and c, and a and c are left, b is missing and the
    // answer is true. Privileges that are merely added don't count.
    return privilegesOf(own).some((value) => !left.includes(value));
  }

  #send(): void {
    const { user, username, subject, group } = this.#form;
    // The account itself is left out, so keeping its name is no clash. #apply has just read the
    // accounts again, so the name is compared with those.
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
    const { username, password, group } = this.#form;
    const { loaded, edited } = group;
    if (!edited) return;
    // A copy, so that the user in the form stays as stored. Both are needed below: the old one as
    // the state before the order, the new one as what is sent and shown after it.
    const changed = copyOf(user, { username, groupName: edited.name });
    const order = new Order<Account>({ user: changed, group: edited });
    this.#accounts.expect(order, { user, group: loaded }, order.sent);
    this.#save({
      order,
      send: (callback) => changed.update(callback, edited, password),
      onConfirmed: () => this.#form.open({ is: 'account', user: changed }),
      failureText: _('Error updating user account.'),
    });
  }

  #add(accountType: number): void {
    const { server } = this.#page.system ?? {};
    const { username, password, group } = this.#form;
    const { edited, isEdited } = group;
    if (!server || !edited) return;
    const user = new User(server, username, edited.name, accountType);
    const order = new Order<Account>({ user, group: edited });
    this.#accounts.expect(order, {}, { user }); // its group is completed once the recorder lists it
    // With unchanged group settings, adding the account is the whole change. With changed ones, a
    // second step from #complete sends the group again.
    this.#save({
      order,
      send: (callback) => server.addUser(callback, edited, user, password),
      next: isEdited ? this.#complete(order, user, password) : undefined,
      onConfirmed: () => this.#form.open({ is: 'nothing' }),
      failureText: _('Error adding user account.'),
    });
  }

  /** A recorder takes all settings of a group only when it has stored the group and the new account. */
  #complete(adding: Order, user: User, password: string): Step {
    const page = this.#page;
    // The group isn't named in this order, since the one to send is known only after the reading
    // in the first step's wake.
    const order = new Order<Account>({ user });
    const failureText = _('Error updating user account.');
    const send = async (): Promise<ResponseStatus> => {
      await adding.untilStored();
      const reading = await this.#accounts.readAgain({ group: this.#form.group.loaded });
      // #follow does nothing while a change is being sent, so the form has to be given the new
      // groups here. Otherwise the group read below would still be the one from before the account
      // was added.
      this.#form.setGroups(this.#accounts.groups);
      const { loaded, edited } = this.#form.group;
      if (reading !== 'whole' || !loaded || !edited) {
        const unread = _('The users could not be loaded.');
        // A complete reading that still leaves the form without its group counts as lacking, and
        // any other failed reading is described as it is.
        const reason = describeUnread(reading === 'whole' ? 'lacking' : reading, '', unread);
        return new ResponseStatus(false, reason); // without its id, the group would be made once more
      }
      this.#accounts.expect(order, { user, group: loaded }, { user, group: edited });
      return new Promise((resolve) => user.update(resolve, edited, password));
    };
    return {
      order,
      async send(callback) {
        const status = await send();
        // Without a form that still holds what was ticked, nobody else would tell that it is missing.
        if (page.ending.aborted && !status.success) {
          tellOfFailure(status, `${describeSource(page, user.username)}\n${failureText}`);
        }
        callback(status);
      },
      failureText,
    };
  }

  #save(change: Omit<Change, 'readAgain'> & { order: Order<Account> }): void {
    this.#form.noteOrder(change.order);
    // Taken out under its own name because the method below replaces it after the spread. The call
    // inside that method means this constant, not the method itself.
    const { onConfirmed } = change;
    const readAgain = () => this.#accounts.readAgain();
    this.#edit.save({
      ...change,
      onConfirmed() {
        onConfirmed();
        void readAgain();
      },
      readAgain,
    });
  }

  /** Until the last step of a change has ended, a recorder may tell of half of it. */
  #follow(): void {
    // Nothing is lost by leaving here: onSettled calls this method again, and it then works from
    // the latest accounts.
    if (this.#edit.state === 'sending') return;
    this.#form.setGroups(this.#accounts.groups);
    this.#followAccount();
  }

  #followAccount(): void {
    const { user } = this.#form;
    const news = followAccount(this.#form, this.#accounts);
    if (news.is === 'deleted') this.#form.open({ is: 'nothing' });
    else if (news.is === 'gone' && user) this.#tellOfLoss(user);
    else if (news.is === 'renewed' || news.is === 'regrouped') {
      this.#form.renew(news.user);
      this.#takeBackLoss();
      if (news.is === 'regrouped') this.#tellOfOtherGroup();
    }
  }

  #tellOfLoss(user: User): void {
    // Withdraws an open question about the account, and keeps a running #apply from sending an
    // update for something that is no longer there.
    this.#asking.abort();
    this.#form.becomeNew(user);
    const text = _('This account no longer exists. You will be re-creating it. Click OK to continue.');
    this.#loss = new AbortController();
    showAlert(text, _('Confirm'), undefined, this.#loss.signal);
  }

  #takeBackLoss(): void {
    // Renewals also come without a loss before them, and those must not move the focus.
    if (!this.#loss) return;
    this.#loss.abort();
    this.#loss = undefined;
    settleFocus(this.#page.container);
  }

  #tellOfOtherGroup(): void {
    this.#asking.abort();
    const text = _("This account's user group has changed. Click OK to abandon changes.");
    showAlert(text, _('Error'), () => {
      this.#form.open({ is: 'nothing' });
      settleFocus(this.#page.container);
    });
  }
}
