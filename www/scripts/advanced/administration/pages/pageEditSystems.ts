/*
 * Lists the systems in a table with a box to connect each, and puts the chosen one into a
 * `LoginForm`. Rows and form are drawn anew from the shared state, `#drawAll` for the whole list
 * and `#draw` for one system, so a handler changes the state and never the table's cells. Ticking
 * a box goes through `#connect`, which picks the way in from the stored choice. Bus events are
 * followed only while the page is shown, so each showing starts with a full redraw to catch up.
 */
import { partOf } from '../../core/elements';
import '../../../../css/advanced/pages/pageEditSystems.css';
import { html } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { serviceAuthTypes } from '../../../api-v2/head/serviceAuthTypes';
import { subscribe } from '../../core/bus';
import type { SystemEntry, SystemRecord } from '../../core/records';
import { _ } from '../../core/texts';
import { askYesOrNo } from '../../kit/modal/askYesOrNo';
import { Table } from '../../kit/table/Table';
import { state } from '../../state/state';
import { askToLogOut } from '../../systems/askToLogOut';
import { connectSystem, disconnectSystem, hasPlaceFor, progressOf } from '../../systems/connectSystem';
import type { ConfigPage, PageScript } from '../ConfigPage';
import { type ConnectionStatus, connectionStatusOf, followConnections } from '../connectionStatus';
import { LoginForm } from '../systems/LoginForm';
import { choiceFor, logInWithKept } from '../systems/loginChoices';
import { longTextColumn } from '../systems/systemColumns';

export { default as markup } from '../../../../partials/pageEditSystems.html?raw';

/** The page that says how the client logs in to each system, and connects and disconnects them. */
export const start: PageScript = (page) => void new LoginsPage(page);

class LoginsPage {
  readonly #table: Table<SystemEntry>;
  readonly #form: LoginForm;
  /** Whether the web service itself has logged the user in through the Tessaly Manager. */
  #isManaged = false;

  constructor(page: ConfigPage) {
    this.#form = new LoginForm(page);
    this.#table = new Table(partOf(page.container, '#systemListTable', HTMLTableElement), {
      // The server's id is the key by which `select` finds the row again, so it has to be unique
      // in the list.
      keyOf: ({ instance }) => instance.server.id,
      columns: [
        {
          name: 'tick',
          title: _('On'),
          cell: (system) => this.#drawBox(system),
          // Ascending order puts connected systems (0) before the others (1).
          sortValue: (system) => (system.instance.loaded ? 0 : 1),
        },
        longTextColumn('address', _('Address'), ({ instance }) => instance.server.detailInfo?.address ?? ''),
        longTextColumn('name', _('Name'), ({ instance }) => instance.server.name),
        {
          name: 'username',
          title: _('Username'),
          text: ({ instance }) => this.#describeUser(instance).text,
          cell: ({ instance }) => {
            const { text, look } = this.#describeUser(instance);
            return html`<span class=${look}>${text}</span>`;
          },
        },
        {
          name: 'connection',
          title: _('Connection'),
          text: (system) => statusOf(system).text,
          cell: (system) => {
            const { is, text } = statusOf(system);
            return html`<span class=${`connectionStatus line ${is}`}>${text}</span>`;
          },
        },
      ],
      order: [['address', 'ascending']],
      // `||=` writes the id and the title only while they are empty, so later redraws of the row
      // leave them alone.
      decorate: (row, { instance }) => {
        row.id ||= `server-${instance.server.id}`;
        row.title ||= _('Click on a saved system to connect to it or edit it.');
      },
      onChoose: ({ instance }) => {
        // Selection and form move together and only in here, so after a No both stay with the
        // system that is being edited.
        const open = () => {
          this.#table.select(instance.server.id);
          this.#form.show(instance);
        };
        if (this.#form.isEdited) askYesOrNo(_('You have unsaved changes. Continue?'), open, page.showing);
        else open();
      },
    });

    page.whileShown((until) => {
      this.#drawAll();
      for (const name of ['serverListRetrieved', 'serverListRenewed', 'systemNameChanged'] as const)
        subscribe(name, () => this.#drawAll(), until);
      subscribe('updateLocalStorage', () => this.#drawAll(), until);
      followConnections((id) => this.#draw(id), until);
    });
    // The answer may come after the table was first drawn, hence the redraw. Until then, and when
    // the question fails or there is no service, the user column says Passthrough.
    state.service?.auth.getType(({ success }, type) => {
      if (!success || type !== serviceAuthTypes.qdm) return;
      this.#isManaged = true;
      this.#form.namePassthrough(_('Use Tessaly Manager user credentials'));
      this.#drawAll();
    });
  }

  #drawAll(): void {
    this.#table.setRows(state.serversInfo);
    this.#form.update();
  }

  #draw(id: string): void {
    const system = state.serversInfo.find(({ instance }) => instance.server.id === id);
    // A system may have left the list by the time its event comes; then only the form is brought
    // up to date.
    if (system) this.#table.setRow(system);
    this.#form.update();
  }

  #drawBox(system: SystemEntry) {
    const { server, loaded } = system.instance;
    const onChange = ({ target }: Event) => {
      // The box already shows the user's wish here: ticked means connect, unticked means
      // disconnect, though only once `askToLogOut` lets it happen.
      if (target instanceof HTMLInputElement && target.checked) this.#connect(system.instance);
      else askToLogOut([system.instance], () => disconnectSystem(system.instance));
      this.#draw(server.id); // the box tells how the system is, and not what is wanted of it
    };
    // `live` compares with the box itself and not with the value drawn last. After a tick `loaded`
    // is still false, as it was before, and without `live` lit would see no change and leave the
    // tick standing.
    return html`
      <label>
        <input
          id=${server.id}
          type="checkbox"
          aria-label=${server.name}
          .checked=${live(loaded)}
          ?disabled=${statusOf(system).is === 'connecting'}
          @change=${onChange}
        />
      </label>
    `;
  }

  /** By the choice that is stored. What is typed counts only where a name and a password are needed. */
  #connect(system: SystemRecord): void {
    const { server } = system;
    const choice = choiceFor(server);
    const usesKept = choice === 'passthrough' && server.canAutoLogin;
    // What is left over goes to `connectSystem`: a question each time, a form that isn't filled
    // for this system, or a kept access for which there is no place.
    if (choice === 'credentials' && this.#form.isFilledFor(system)) void this.#form.logIn();
    else if (usesKept && hasPlaceFor(system)) void logInWithKept(system);
    else connectSystem(system);
  }

  /**
   * The first match counts. A stored token names its user whatever the choice is; a system that
   * asks each time shows no name until it is connected; the passthrough shows a general text in a
   * look of its own.
   */
  #describeUser({ server, loaded }: SystemRecord): { text: string; look: string } {
    const entry = state.localStorageInfo.token.find(({ serverId }) => serverId === server.id);
    const choice = choiceFor(server);
    if (entry) return { text: entry.username, look: '' };
    if (choice === 'prompt' && !loaded) return { text: '', look: '' };
    if (choice !== 'passthrough') return { text: server.username, look: '' };
    return { text: this.#isManaged ? _('Tessaly Manager User') : _('Passthrough'), look: 'passthroughText' };
  }
}

/** As the list of systems has it, but for two texts. */
function statusOf(system: SystemEntry): ConnectionStatus {
  const { is, text } = connectionStatusOf(system);
  const { server } = system.instance;
  // `is` stays as it was, so the look of the cell and the disabled box don't change; only the text
  // says that the log-in has been answered while loading goes on.
  if (progressOf(system.instance) === 'loading' && server.isLoggedIn()) {
    return { is, text: _('Received login response.') };
  }
  // With a configuration error the original text is kept, since the user's own disconnection would
  // not explain it.
  const isByUser = is === 'disconnectedbyuser' && !system.configError;
  return { is, text: isByUser ? _('Disconnected by user') : text };
}
