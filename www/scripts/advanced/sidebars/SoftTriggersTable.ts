import { html, render } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { Trigger } from '../../api-v2/events/Trigger';
import { StatusTriggerItem } from '../../api-v2/server/statusRecords';
import { publish, subscribe } from '../core/bus';
import { gather } from '../core/gather';
import { _ } from '../core/texts';
import { boxIdOf } from '../items/boxIdOf';
import { heldTriggers } from '../items/heldTriggers';
import { keyOf } from '../items/keyOf';
import { markedBy } from '../items/markers';
import { nameOfTrigger } from '../items/nameOfTrigger';
import { readStatus } from '../items/readStatus';
import { StatusWatch } from '../items/StatusWatch';
import { RowsInSight } from '../kit/table/RowsInSight';
import { Table } from '../kit/table/Table';
import { getLoadedSystems } from '../state/queries';

/** Milliseconds without scrolling or typing, after which the systems are asked for what the user has come to. */
const PAUSE = 250;

/** Lists the soft triggers of all loaded systems, as these report them. A tick holds a trigger on. */
export class SoftTriggersTable {
  readonly #table: Table<Trigger>;
  readonly #watch: StatusWatch;
  /** Those of which their systems have reported nothing since they were switched here. They are as the answers say. */
  readonly #switched = new Set<Trigger>();
  /** Those that are held on, or being switched. */
  #busy: ReadonlySet<Trigger> = new Set();
  #isSeen = false;
  readonly #inSight: RowsInSight<Trigger>;
  /** The keys of those whose states are followed. Of all others nobody knows how they are. */
  #watched: ReadonlySet<string> = new Set();
  /** Those that are to be sorted or filtered by their states, and have told none yet. */
  #awaited = new Set<Trigger>();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(place: HTMLElement) {
    const element = document.createElement('table');
    element.id = 'softTriggersTable';
    const area = document.createElement('div');
    area.className = 'rows';
    area.append(element);
    this.#inSight = new RowsInSight(area, () => this.#planWatch());
    this.#table = this.#createTable(element);
    const renew = gather(() => this.#table.renew());
    this.#watch = new StatusWatch({
      // What is reported while a trigger is being switched says nothing of how it is afterwards.
      getItems: () =>
        this.#listShown().filter((trigger) => this.#isWatched(trigger) && !heldTriggers.isSending(trigger)),
      onStatus: ({ instance }) => {
        if (!(instance instanceof Trigger)) return;
        this.#switched.delete(instance);
        this.#table.setRow(instance);
        if (this.#awaited.delete(instance)) renew();
      },
      onUnknown: ({ id }) => {
        for (const trigger of this.#switched) if (trigger.server.id === id) this.#switched.delete(trigger);
        this.#draw((trigger) => trigger.server.id === id);
      },
    });
    const onFilter = ({ target }: Event) => {
      if (!(target instanceof HTMLInputElement)) return;
      this.#table.filter(target.value);
      this.#planWatch();
    };
    render(
      html`
        <div class="dialogHeader line">
          <span class="note">${_('Tick a trigger to hold it on.')}</span>
          <label class="filter end">
            <input id="filterText" type="search" placeholder=${_('Filter')} aria-label=${_('Filter')} @input=${onFilter} />
          </label>
        </div>
        ${area}
      `,
      place,
    );
    subscribe('serverTriggersLoaded', ({ server }) => this.#followSystem(server.id));
    subscribe('serverLoaded', (id) => this.#followSystem(id));
    subscribe('serverLoggedOut', ({ server }) => this.#followSystem(server.id));
    subscribe('systemNameChanged', ({ id }) => this.#followSystem(id));
    subscribe('mapTriggerNodeChecked', (element) => {
      const trigger = markedBy(element);
      const box = trigger instanceof Trigger && this.#boxOf(trigger);
      if (box) publish('dialogTriggerNodeChecked', box);
    });
    subscribe('userActivatedTriggers', () => this.#followHolds());
  }

  #createTable(element: HTMLTableElement): Table<Trigger> {
    const isHeld = (trigger: Trigger) => heldTriggers.isHeld(trigger);
    return new Table(element, {
      columns: [
        {
          name: 'tick',
          title: _('On'),
          cell: (trigger) => this.#drawBox(trigger),
          sortValue: (trigger) => (isHeld(trigger) ? 0 : 1),
        },
        { name: 'system', title: _('System'), text: ({ server }) => server.name },
        { name: 'name', title: _('Trigger'), text: nameOfTrigger },
        {
          name: 'state',
          title: _('State'),
          text: (trigger) => this.#stateOf(trigger).text,
          cell: (trigger) => {
            const { text, look } = this.#stateOf(trigger);
            return html`<span class=${`t_state ${look}`}>${text}</span>`;
          },
        },
      ],
      keyOf,
      order: [
        ['system', 'ascending'],
        ['name', 'ascending'],
      ],
      onSort: () => this.#chooseWatched(),
      decorate: (element, trigger) => this.#inSight.follow(element, trigger),
    });
  }

  /** @param isSeen whether the user can see the table: nobody is asked for what nobody sees */
  follow(isSeen: boolean): void {
    if (isSeen === this.#isSeen) return;
    this.#isSeen = isSeen;
    this.#watch.refresh();
    if (isSeen) this.#draw();
    else setTimeout(() => this.#draw()); // to remove thousands of rows takes less time once they have no layout
    this.#planWatch();
  }

  #listShown(): Trigger[] {
    return this.#isSeen ? listTriggers() : [];
  }

  #isWatched(trigger: Trigger): boolean {
    return this.#watched.has(keyOf(trigger));
  }

  #planWatch(): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#chooseWatched(), PAUSE);
  }

  /** Follows the states of the rows in sight, and of all others only while the states decide which ones those are. */
  #chooseWatched(): void {
    const shown = this.#listShown();
    const isDecisive = this.#table.isDecidedBy('state', listStates());
    const before = this.#watched;
    this.#watched = new Set((isDecisive ? shown : this.#inSight.rows).map(keyOf));
    const come = [...this.#watched].filter((key) => !before.has(key));
    const left = shown.filter((trigger) => before.has(keyOf(trigger)) && !this.#isWatched(trigger));
    this.#awaited = new Set(isDecisive ? shown.filter((trigger) => !this.#watch.statusOf(trigger)) : []);
    for (const trigger of this.#switched) if (!this.#isWatched(trigger)) this.#switched.delete(trigger);
    for (const trigger of left) this.#table.setRow(trigger); // what it said must not pass for its state when it comes back
    if (come.length > 0 || left.length > 0) this.#watch.refresh();
  }

  /** The box of a trigger, if its row has been drawn already. */
  #boxOf(trigger: Trigger): HTMLInputElement | null {
    return this.#table.element.querySelector(`#${CSS.escape(boxIdOf(trigger))}`);
  }

  #followHolds(): void {
    const before = this.#busy;
    const triggers = listTriggers();
    const sent = triggers.filter((trigger) => heldTriggers.isSending(trigger));
    for (const trigger of sent) if (this.#isWatched(trigger)) this.#switched.add(trigger);
    this.#busy = new Set([...sent, ...triggers.filter((trigger) => heldTriggers.isHeld(trigger))]);
    this.#watch.refresh();
    this.#draw((trigger) => before.has(trigger) || this.#busy.has(trigger));
  }

  /** The triggers of one system may be others, or have other names. */
  #followSystem(id: string): void {
    this.#draw((trigger) => trigger.server.id === id);
    this.#planWatch();
  }

  /** @param isChanged which of the rows that are there already say something else by now */
  #draw(isChanged?: (trigger: Trigger) => boolean): void {
    this.#table.setRows(this.#listShown(), isChanged);
  }

  #drawBox(trigger: Trigger) {
    const onChange = ({ target }: Event) => {
      if (!(target instanceof HTMLInputElement)) return;
      publish(target.checked ? 'activateTrigger' : 'deactivateTrigger', trigger);
      publish('dialogTriggerNodeChecked', target);
    };
    return html`<input
      id=${boxIdOf(trigger)}
      type="checkbox"
      autocomplete="off"
      aria-label=${nameOfTrigger(trigger)}
      .checked=${live(heldTriggers.isHeld(trigger))}
      @change=${onChange}
    />`;
  }

  /** What the system has said, and not what the user has asked it for. */
  #stateOf(trigger: Trigger): { text: string; look: string } {
    if (heldTriggers.isSending(trigger)) return { text: _('(Sending Action)'), look: 'note' };
    const answered = this.#switched.has(trigger) ? new StatusTriggerItem(trigger, trigger.state) : undefined;
    const status = this.#isWatched(trigger) ? this.#watch.statusOf(trigger) : undefined;
    const { isActive, isKnown, text } = readStatus(status ?? answered);
    return { text, look: isActive ? 'alarm' : isKnown ? 'good' : 'note' };
  }
}

/** What the systems may say of a soft trigger. */
const listStates = (): string[] => [_('Alarm'), _('Normal'), _('Unknown')];

const listTriggers = (): Trigger[] => getLoadedSystems().flatMap(({ triggers }) => triggers);
