/*
 * Draws the accounts of a system as a table and keeps the line that counts them. Accounts and
 * connected names arrive apart and in either order; they are joined by username whenever a row is
 * built, so the latest of both is kept here. Typing in the filter narrows the table first, then
 * the count is renewed, and then the owner is told, who can ask which accounts are still seen.
 */
import { formatString } from '@brinmoor/localization/formatString';
import { html, nothing } from 'lit-html';
import type { User } from '../../../api-v2/admin/User';
import { accountTypes } from '../../../api-v2/head/permissionTables';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import { glyph } from '../../kit/glyph';
import { Table } from '../../kit/table/Table';

/**
 * The mark is fixed when the row is built, so someone who connects or leaves needs a new row.
 */
type Row = { readonly user: User; readonly isOnline: boolean };

type AccountListConfig = {
  column: HTMLElement;
  onChoose: (user: User) => void;
  /** Other rows are seen than before. */
  onFilter: () => void;
};

const typeTextOf = ({ accountType }: User): string =>
  accountType === accountTypes.ldap ? _('LDAP') : _('Local');

/** The accounts of a system, with those marked who are connected. A change touches only the rows that it is about. */
export class AccountList {
  readonly #table: Table<Row>;
  readonly #count: HTMLElement;
  #users: readonly User[] = [];
  #online: ReadonlySet<string> = new Set();
  /** Nothing is known yet, which is something else than no accounts. */
  #isKnown = false;

  constructor({ column, onChoose, onFilter }: AccountListConfig) {
    this.#count = partOf(column, '.usersCount');
    this.#table = new Table<Row>(partOf(column, 'table', HTMLTableElement), {
      keyOf: ({ user }) => user.username,
      columns: [
        { name: 'name', title: _('Username'), text: ({ user }) => user.username },
        { name: 'group', title: _('Group'), text: ({ user }) => user.groupName },
        {
          name: 'type',
          title: _('Type'),
          // Holds the same words as the drawn cell: a local account that is connected and orphaned
          // gives "Local Online Orphaned".
          text: (row) => [typeTextOf(row.user), ...marksOf(row).map(({ text }) => text)].join(' '),
          cell: drawType,
        },
      ],
      order: [['name', 'ascending']],
      decorate: (element, { user }) => {
        if (element.dataset.user !== user.username) element.dataset.user = user.username;
        // The comparison turns a missing flag into false. Given undefined, toggle would flip the
        // class at each call instead of removing it.
        element.classList.toggle('orphanedAccountDisplay', user.isOrphaned === true);
      },
      onChoose: ({ user }) => onChoose(user),
    });
    const filter = partOf(column, '.filterTextBox', HTMLInputElement);
    filter.addEventListener('input', () => {
      this.#table.filter(filter.value);
      this.#tellCount();
      onFilter();
    });
  }

  showUsers(users: readonly User[]): void {
    this.#users = users;
    this.#isKnown = true;
    this.#table.setRows(users.map((user) => this.#rowOf(user)));
    this.#tellCount();
  }

  /** @param names of those who are connected, each once or more often */
  showOnline(names: Iterable<string>): void {
    const before = this.#online;
    // Has to be replaced before rows are built, as they read it. With ann and bob before and bob
    // and cy now, ann and cy get new rows, bob keeps his, and a name without an account gets none.
    this.#online = new Set(names);
    const changed = this.#users.filter(({ username }) => before.has(username) !== this.#online.has(username));
    for (const user of changed) this.#table.setRow(this.#rowOf(user));
    if (changed.length > 0) this.#tellCount();
  }

  tellOfFailure(): void {
    // Once a list has come, its count stays, as the accounts are still shown.
    if (!this.#isKnown) this.#count.textContent = _('The users could not be loaded.');
  }

  select(username: string | undefined): void {
    this.#table.select(username);
  }

  /** Whether the filter leaves an account. */
  isSeen(username: string): boolean {
    return this.#table.shownRows.some(({ user }) => user.username === username);
  }

  #rowOf = (user: User): Row => ({ user, isOnline: this.#online.has(user.username) });

  #tellCount(): void {
    // Keeps typing in the filter from replacing the notice of a failure with a count of no users.
    if (!this.#isKnown) return;
    const { length } = this.#users;
    // With 3 rows left of 12 accounts the text names both numbers; with all 12 it names one.
    const seen = this.#table.shownRows.length;
    const text =
      seen === length
        ? formatString(_('Displaying {0} users'), [length])
        : formatString(_('Displaying {0} of {1} users'), [seen, length]);
    if (this.#count.textContent !== text) this.#count.textContent = text;
  }
}

type Mark = { readonly look: string; readonly text: string };

function marksOf({ user, isOnline }: Row): Mark[] {
  return [
    ...(isOnline ? [{ look: 'userStatus', text: _('Online') }] : []),
    ...(user.isManaged ? [{ look: 'managedStatus', text: _('Managed') }] : []),
    ...(user.isOrphaned ? [{ look: 'orphanedStatus', text: _('Orphaned') }] : []),
  ];
}

const drawType = (row: Row) => html`
  <span class=${row.user.isOrphaned ? 'accountType isOrphan' : 'accountType'}>
    <span class="content">${typeTextOf(row.user)}</span>
    ${marksOf(row).map(
      ({ look, text }) =>
        html`<span class=${look}>${look === 'managedStatus' ? glyph('lock_closed') : nothing}${text}</span>`,
    )}
  </span>
`;
