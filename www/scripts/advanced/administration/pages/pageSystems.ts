import { formatString } from '@brinmoor/localization/formatString';
import { html } from 'lit-html';
import { publish, subscribe } from '../../core/bus';
import type { SystemEntry } from '../../core/records';
import { _ } from '../../core/texts';
import { offerMenu } from '../../kit/menu/offerMenu';
import { showMenu } from '../../kit/menu/showMenu';
import { Table } from '../../kit/table/Table';
import { state } from '../../state/state';
import { connectSystem, followProgress } from '../../systems/connectSystem';
import type { ConfigPage, PageScript } from '../ConfigPage';
import { connectionStatusOf } from '../connectionStatus';

/** The page that lists all systems, where they are connected and disconnected. */
export const start: PageScript = (page) => void new SystemsPage(page);

class SystemsPage {
  readonly #table: Table<SystemEntry>;
  readonly #count: Element | null;

  constructor(page: ConfigPage) {
    const { container } = page;
    const element =
      container.querySelector<HTMLTableElement>('.systemsTable') ?? document.createElement('table');
    this.#count = container.querySelector('.connectedSystems');
    this.#table = new Table(element, {
      keyOf: ({ instance }) => instance.server.id,
      columns: [
        { name: 'position', title: '#', isPosition: true },
        { name: 'name', title: _('Name'), text: ({ instance }) => instance.server.name },
        { name: 'address', title: _('Address'), text: addressOf },
        {
          name: 'connection',
          title: _('Connection'),
          text: (system) => connectionStatusOf(system).text,
          cell: (system) => this.#drawStatus(system),
        },
      ],
      order: [['name', 'ascending']],
      decorate: (row, { instance }) => {
        row.id = `server-${instance.server.id}`;
      },
    });

    const filter = container.querySelector<HTMLInputElement>('.systemsFilterTextBox');
    filter?.addEventListener('input', () => this.#table.filter(filter.value));
    container.querySelector('#connectAll')?.addEventListener('click', () => {
      for (const { instance } of this.#table.shownRows) connectSystem(instance);
    });
    container.querySelector('#disconnectAll')?.addEventListener('click', () => {
      for (const { instance } of this.#table.shownRows) publish('logoutServer', instance.server.id);
    });
    offerMenu(element, ({ target }) => {
      const system = this.#table.rowAt(target);
      return system && this.#entriesFor(system);
    });

    page.whileShown(() => this.#drawAll());
    subscribe('serverListRetrieved', () => this.#drawAll());
    followProgress(({ server }) => this.#draw(server.id));
    subscribe('serverLoaded', (id) => this.#draw(id));
    subscribe('serverLoggedOut', ({ server }) => this.#draw(server.id));
    subscribe('loginServerResponse', (_status, id) => this.#draw(id));
    subscribe('loginCanceled', (id) => this.#draw(id));
  }

  #drawAll(): void {
    this.#table.setRows(state.serversInfo);
    this.#countConnected();
  }

  #draw(id: string): void {
    const system = state.serversInfo.find(({ instance }) => instance.server.id === id);
    if (!system) return;
    this.#table.setRow(system);
    this.#countConnected();
  }

  #countConnected(): void {
    const { length } = state.serversInfo;
    const connected = state.serversInfo.filter((system) => connectionStatusOf(system).is === 'connected');
    if (this.#count)
      this.#count.textContent = formatString(_('{0} of {1} connected'), [connected.length, length]);
  }

  #drawStatus(system: SystemEntry) {
    const { is, text } = connectionStatusOf(system);
    const onClick = ({ currentTarget, detail }: MouseEvent) =>
      showMenu(this.#entriesFor(system), currentTarget as HTMLElement, { isByKeyboard: detail === 0 });
    return html`
      <button class=${`connectionStatus ${is}`} type="button" aria-haspopup="menu" @click=${onClick}>
        ${text}
      </button>
    `;
  }

  #entriesFor(system: SystemEntry) {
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
        onChoose: () => publish('logoutServer', instance.server.id),
      },
    ];
  }
}

const addressOf = ({ instance }: SystemEntry): string => instance.server.detailInfo?.address ?? '';
