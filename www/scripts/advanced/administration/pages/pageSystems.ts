/*
 * Draws state.serversInfo as a table with one row per system, and lets the user connect,
 * disconnect, filter and hide columns. While the page is shown, list and name events redraw
 * everything, whereas connection and status news redraw one row by its id. Actions don't touch the
 * rows themselves: they call connectSystem or disconnectSystem, and the table changes when news of
 * that arrives. Hidden columns are kept in state.pageData as numbers, and are translated to column
 * names and back here.
 */
import { handOf } from '@brinmoor/presses';
import { partOf } from '../../core/elements';
import '../../../../css/advanced/pages/pageSystems.css';
import { formatString } from '@brinmoor/localization/formatString';
import { html } from 'lit-html';
import { publish, subscribe } from '../../core/bus';
import type { SystemEntry } from '../../core/records';
import { _ } from '../../core/texts';
import type { MenuEntries } from '../../kit/menu/entries';
import { type MenuRequest, offerMenu } from '../../kit/menu/offerMenu';
import { showMenu } from '../../kit/menu/showMenu';
import { Table } from '../../kit/table/Table';
import { state } from '../../state/state';
import { askToLogOut } from '../../systems/askToLogOut';
import { connectSystem, disconnectSystem } from '../../systems/connectSystem';
import type { ConfigPage, PageScript } from '../ConfigPage';
import { connectionStatusOf, followConnections } from '../connectionStatus';
import { SystemStatuses } from '../systems/SystemStatuses';
import { columnNumbers, type SystemColumn, systemColumns } from '../systems/systemColumns';

export { default as markup } from '../../../../partials/pageSystems.html?raw';

/** The page that lists all systems, where they are connected and disconnected. */
export const start: PageScript = (page) => void new SystemsPage(page);

class SystemsPage {
  readonly #table: Table<SystemEntry>;
  readonly #columns: readonly SystemColumn[];
  readonly #count: HTMLElement;

  constructor(page: ConfigPage) {
    const { name, container } = page;
    const element = partOf(container, '.systemsTable', HTMLTableElement);
    this.#count = partOf(container, '.connectedSystems');
    // The callback needs #table, which is assigned further down. That works because news comes
    // only after an awaited answer or when a known status expires, so not while this constructor
    // runs.
    const statuses = new SystemStatuses(page, (id) => this.#draw(id));
    // Has to come before the table is made, since #listHideable reads #columns to work out which
    // ones start hidden.
    this.#columns = systemColumns({
      drawConnection: (system) => this.#drawConnection(system),
      statusOf: ({ instance }) => statuses.statusOf(instance.server),
    });
    // Keeps a stored choice and fills in an empty one, so that the next line can read
    // hiddenColumns.
    state.pageData[name] ??= { hiddenColumns: [] };
    const hidden = new Set(state.pageData[name].hiddenColumns);
    this.#table = new Table(element, {
      keyOf: ({ instance }) => instance.server.id,
      columns: this.#columns,
      order: [['name', 'ascending']],
      hidden: this.#listHideable()
        .map(({ name }) => name)
        .filter((name) => hidden.has(columnNumbers[name])),
      decorate: (row, { instance }) => {
        // Set once per row, as the id of a system is also the key of its row.
        row.id ||= `server-${instance.server.id}`;
        row.classList.toggle('disconnected', !instance.loaded);
      },
    });

    const filter = partOf(container, '.systemsFilterTextBox', HTMLInputElement);
    filter.addEventListener('input', () => this.#table.filter(filter.value));
    partOf(container, '#connectAll').addEventListener('click', () => {
      // Goes by the rows that the table shows, not by state.serversInfo, so a filter narrows what
      // the button acts on.
      for (const { instance } of this.#table.shownRows) connectSystem(instance);
    });
    partOf(container, '#disconnectAll').addEventListener('click', () => {
      // Taken before the question is asked: the user may answer later, when the filter or the list
      // has changed, and the answer should apply to the systems it was asked about.
      const systems = this.#table.shownRows.map(({ instance }) => instance);
      askToLogOut(systems, () => {
        for (const system of systems) disconnectSystem(system);
      });
    });
    // A heading offers the columns, a row its system's actions. Anywhere else there is no system,
    // and so no entries.
    const findEntries = ({ target }: MenuRequest) => {
      if (target.closest('thead')) return this.#listColumns(name);
      const system = this.#table.rowAt(target);
      return system && this.#listActions(system);
    };
    offerMenu(element, findEntries, { hidesOnLeave: true });
    partOf(container, '.columnsButton').addEventListener('click', (event) =>
      showMenuBelow(event, this.#listColumns(name)),
    );

    page.whileShown((until) => {
      // Catches up first with what changed while nothing was subscribed. The subscriptions below
      // end with the signal.
      this.#drawAll();
      for (const name of ['serverListRetrieved', 'serverListRenewed', 'systemNameChanged'] as const)
        subscribe(name, () => this.#drawAll(), until);
      followConnections((id) => this.#draw(id), until);
    });
  }

  #drawAll(): void {
    this.#table.setRows(state.serversInfo);
    this.#countConnected();
  }

  /**
   * News may name a system that is no longer listed, which is then ignored. The count is renewed
   * too, since the news may be of a connection.
   */
  #draw(id: string): void {
    const system = state.serversInfo.find(({ instance }) => instance.server.id === id);
    if (!system) return;
    this.#table.setRow(system);
    this.#countConnected();
  }

  /**
   * Counts all systems, also those that the filter leaves out: two connected ones among five give
   * "2 of 5 connected".
   */
  #countConnected(): void {
    const { length } = state.serversInfo;
    const connected = state.serversInfo.filter((system) => connectionStatusOf(system).is === 'connected');
    const text = formatString(_('{0} of {1} connected'), [connected.length, length]);
    if (this.#count.textContent !== text) this.#count.textContent = text;
  }

  #drawConnection(system: SystemEntry) {
    const { is, text } = connectionStatusOf(system);
    // The entries are made at the click, not when the cell is drawn, so they go by the connection
    // as it is then.
    const onClick = (event: MouseEvent) => showMenuBelow(event, this.#listActions(system));
    return html`
      <button class=${`connectionStatus ${is}`} type="button" aria-haspopup="menu" @click=${onClick}>
        ${text}
      </button>
    `;
  }

  /**
   * Exactly one of the two entries is enabled. A system that is still connecting counts with the
   * connected ones, so that the attempt can be broken off.
   */
  #listActions(system: SystemEntry): MenuEntries {
    const { is } = connectionStatusOf(system);
    const { instance } = system;
    return [
      {
        text: _('Connect'),
        disabled: is === 'connected' || is === 'connecting',
        onChoose: () => connectSystem(instance),
      },
      {
        text: _('Disconnect'),
        disabled: is !== 'connected' && is !== 'connecting',
        onChoose: () => askToLogOut([instance], () => disconnectSystem(instance)),
      },
    ];
  }

  /** The name of a system always stays, also where an earlier version has let the user hide it. */
  #listHideable(): SystemColumn[] {
    return this.#columns.filter(({ name, isPosition }) => !isPosition && name !== 'name');
  }

  #listColumns(pageName: string): MenuEntries {
    return this.#listHideable().map(({ name, title }) => {
      // Read when the menu is made, and passed to showColumn as the wanted visibility: a hidden
      // column is shown, a shown one hidden.
      const isHidden = this.#table.hiddenColumns.includes(name);
      const onChoose = () => {
        this.#table.showColumn(name, isHidden);
        // Has to follow showColumn, as it reads the table's new state. The numbers come in the
        // order of the columns, not of the clicks: hiding number 8 turns 2, 3, 6, 7, 9 into 2, 3,
        // 6, 7, 8, 9.
        const hiddenColumns = this.#columns
          .filter((column) => this.#table.hiddenColumns.includes(column.name))
          .map((column) => columnNumbers[column.name]);
        state.pageData[pageName] = { hiddenColumns };
        publish('updatePageDataState', state.pageData);
      };
      return { text: title, checked: !isHidden, onChoose };
    });
  }
}

/** A button that is pressed with a key has the focus go on to the menu's first entry. */
function showMenuBelow(click: MouseEvent, entries: MenuEntries): void {
  // The browser sets currentTarget only while the event is being dispatched, so this has to run
  // within the click handler and not after an await.
  const { currentTarget } = click;
  if (!(currentTarget instanceof HTMLElement)) return;
  showMenu(entries, currentTarget, { hidesOnLeave: true, isByKeyboard: !handOf(click) });
}
