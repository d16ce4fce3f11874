import { type Clock, deviceClock, Moment } from '@brinmoor/recordings';
import type { Server } from '../../../api-v2/Server';
import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import type { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import { elementOf, type NodeConfig } from '../../core/elements';
import { maximumInputsAllowed } from '../../core/limits';
import { _ } from '../../core/texts';
import { searchMode } from '../../core/types';
import { showAlert } from '../../kit/modal/showAlert';
import { getLoadedServers } from '../../state/queries';
import { state } from '../../state/state';
import { askForTime, getSystemTime } from '../../systems/systemClocks';
import { clockOf } from '../clockOf';
import { lastHours } from '../lastHours';
import type { Range } from '../run/ranges';
import { fitSpan } from './fitSpan';
import { followQuickExport } from './followQuickExport';
import { SpanEnd } from './SpanEnd';

export type SpanConfig = NodeConfig & { initialStart?: Date; initialEnd?: Date };

/**
 * What the fields show. `lastHours`: nobody has searched, and they go on with the time, unless somebody has chosen others. `newStart`: the
 * span of a search that is to begin at its start, and hasn't yet. `search`: that of any other.
 */
type Shown = 'lastHours' | 'newStart' | 'search';

/** Where the user sets the span of the next search, and starts it. Whatever else asks for one has its span shown here. */
export class SearchSelector {
  readonly #start: SpanEnd;
  readonly #end: SpanEnd;
  readonly #zones: HTMLElement;
  readonly #clientZone: HTMLInputElement;
  readonly #serverZone: HTMLInputElement;
  readonly #button: HTMLButtonElement;
  readonly #offerExport: () => void;
  #cameras: readonly Camera[] = [];
  #audioInputs: readonly AudioDevice[] = [];
  /** The last hours, for as long as nobody has chosen another span. They go on with the time. */
  #lastHours = lastHours();
  #shown: Shown = 'lastHours';
  /** What the user has chosen. It waits while nothing is chosen that has such a clock. */
  #wantsServerTime = false;

  constructor({ node, initialStart, initialEnd }: SpanConfig) {
    const bar = elementOf(node);
    const input = (id: string) =>
      bar.querySelector<HTMLInputElement>(`#${id}`) ?? document.createElement('input');
    const button = (id: string) =>
      bar.querySelector<HTMLButtonElement>(`#${id}`) ?? document.createElement('button');
    const { start, end } = this.#lastHours;
    this.#start = new SpanEnd('start', input('startDate'), input('startTime'), initialStart ?? start);
    this.#end = new SpanEnd('end', input('endDate'), input('endTime'), initialEnd ?? end);
    this.#zones = bar.querySelector<HTMLElement>('.timezoneContainer') ?? document.createElement('div');
    this.#clientZone = input('timezoneClient');
    this.#serverZone = input('timezoneServer');
    this.#button = button('SearchButton');
    for (const end of [this.#start, this.#end]) end.limit(this.#latest);
    this.#followFields();
    this.#followSystems();
    this.#offerExport = followQuickExport(button('quickExportButton'), (span) => this.#hasSpan(span));
    this.#button.addEventListener('click', ({ detail }) => {
      if (detail < 2) this.#search(); // a double click wants one search
    });
    subscribe('searchInputsSelected', (cameras, audioInputs) => {
      this.#choose(cameras, audioInputs);
      this.#offerZones();
      this.#followTime();
      this.#offerSearch();
    });
    subscribe('searchInputsSet', () => {
      this.#shown = state.searched ? 'search' : 'lastHours';
    });
    subscribe(
      'retrieveSearchMetadata',
      (server, _cameras, _audioInputs, start, end, isServerTime, keepsMoment) => {
        this.#shown = keepsMoment ? 'search' : 'newStart';
        if (server.getTimeZone() !== undefined) this.#wantsServerTime = isServerTime; // or else there was no choice
        const clock = clockOf(server, isServerTime);
        this.#showZone(clock.isOfRecorder);
        this.#showSpan(start, end, clock);
        this.#offerZones(); // the next search may be of another system, by whose clock the fields are read
        this.#offerSearch();
      },
    );
    subscribe('setSearchInputs', (cameras, audioInputs) => {
      this.#choose(cameras, audioInputs);
      this.#offerZones();
      this.#search();
    });
    subscribe('modeChange', () => this.#followTime());
  }

  #choose(cameras: readonly Camera[], audioInputs: readonly AudioDevice[]): void {
    this.#cameras = cameras;
    this.#audioInputs = audioInputs;
    const [first] = cameras;
    if (first) askForTime(first, () => this.#followTime()); // the newest minutes may lie ahead of the browser's clock
  }

  /** By the clock of the system that is searched. */
  get #now(): Date {
    return getSystemTime(this.#inputs[0]?.server);
  }

  /** Until when there may be recordings: a system whose clock has fallen back still has those from before. */
  get #latest(): Date {
    return new Date(Math.max(Date.now(), +this.#now));
  }

  get #inputs(): readonly (Camera | AudioDevice)[] {
    return [...this.#cameras, ...this.#audioInputs];
  }

  /** That of the zone that is chosen. */
  get #clock(): Clock {
    const [first] = this.#inputs;
    return first ? clockOf(first.server, this.#serverZone.checked) : deviceClock;
  }

  #followFields(): void {
    for (const end of [this.#start, this.#end]) {
      for (const field of [end.date, end.time]) {
        field.addEventListener('input', () => this.#offerSearch());
        field.addEventListener('focus', () => end.limit(this.#latest)); // the clock has gone on
        field.addEventListener('blur', () => {
          end.limit(this.#latest);
          this.#offerSearch();
        });
        field.addEventListener('keydown', ({ key }) => {
          if (key === 'Enter') this.#search();
        });
      }
    }
    for (const zone of [this.#clientZone, this.#serverZone]) {
      zone.addEventListener('change', () => this.#changeZone());
    }
  }

  /** Whether the fields mean just this span. */
  #hasSpan({ start, end }: Range): boolean {
    return +start === Number(this.#start.read()?.instant) && +end === Number(this.#end.read()?.instant);
  }

  get #isSpanChosen(): boolean {
    return !this.#hasSpan(this.#lastHours);
  }

  #followTime(): void {
    if (this.#shown === 'lastHours') this.#renewSpan();
  }

  #renewSpan(): void {
    if (this.#isSpanChosen) return;
    this.#lastHours = lastHours(this.#now);
    this.#showSpan(this.#lastHours.start, this.#lastHours.end, this.#clock);
  }

  /** The fields keep what somebody has chosen, and mean it by the other clock now. */
  #changeZone(): void {
    const clock = this.#clock;
    this.#wantsServerTime = clock.isOfRecorder;
    const isChosen = this.#isSpanChosen;
    this.#changeSpan((moment) => (isChosen ? moment.withDigitsOn(clock) : moment.on(clock)));
    this.#offerSearch();
  }

  /**
   * Has the fields read by the present clock. Nobody means to search digits that lie ahead by that, and so the instants stay
   * then. Where nothing is chosen, the user is still on their way to another recorder.
   */
  #changeSpan(change: (moment: Moment) => Moment): void {
    const clock = this.#clock;
    const start = this.#inputs.length > 0 && this.#start.read();
    const isAhead = start && change(start).instant > this.#latest;
    for (const end of [this.#start, this.#end]) {
      end.change((moment) => (isAhead ? new Moment(moment.instant, clock) : change(moment)));
    }
  }

  #followSystems(): void {
    subscribe('loadedServersChanged', () => {
      this.#offerZones();
      this.#offerExport();
    });
    this.#offerZones();
  }

  /** The clock of the recorder can be chosen where it shows another time than the browser's. */
  #offerZones(): void {
    const ownZone = deviceClock.offsetAt(new Date());
    const isOther = (server: Server) => (server.getTimeZone() ?? ownZone) !== ownZone;
    const hasOther = getLoadedServers().some(isOther);
    const [first] = this.#inputs;
    this.#zones.style.visibility = hasOther ? 'visible' : 'hidden';
    this.#showZone(
      hasOther && first !== undefined && clockOf(first.server, this.#wantsServerTime).isOfRecorder,
    );
    for (const zone of [this.#clientZone, this.#serverZone]) zone.disabled = !first || !isOther(first.server);
    const clock = this.#clock;
    this.#changeSpan((moment) => moment.on(clock));
  }

  #showZone(isServerTime: boolean): void {
    (isServerTime ? this.#serverZone : this.#clientZone).checked = true;
  }

  #offerSearch(): void {
    const start = this.#start.read();
    const end = this.#end.read();
    const isSpan = start !== undefined && end !== undefined && start.instant < end.instant;
    const isTimeline = state.modes.search === searchMode.timeline;
    const hasInputs = (isTimeline ? this.#inputs : this.#cameras).length > 0; // a microphone has no thumbnails
    this.#button.disabled = !isSpan || !hasInputs;
    this.#button.title = hasInputs
      ? isSpan
        ? ''
        : _('The end must be later than the start.')
      : _('First choose the cameras to search.');
    this.#offerExport();
  }

  #showSpan(start: Date, end: Date, clock: Clock): void {
    this.#start.show(new Moment(start, clock));
    this.#end.show(new Moment(end, clock));
  }

  #search(): void {
    this.#renewSpan();
    for (const end of [this.#start, this.#end]) end.limit(this.#latest);
    this.#offerSearch();
    const [first] = this.#inputs;
    const chosenStart = this.#start.read();
    const chosenEnd = this.#end.read();
    if (this.#button.disabled || !first || !chosenStart || !chosenEnd) return;
    if (this.#inputs.length > maximumInputsAllowed) {
      showAlert(_('You can only search 16 inputs, please unselect some to stay within this limit'));
      publish('updatePlayStateDisplay', _('Input number exceeded'));
      return;
    }
    const { start, end } = fitSpan({ start: chosenStart.instant, end: chosenEnd.instant });
    // Whoever has typed a start wants to begin there.
    const keepsMoment = !chosenStart.isPicked && this.#shown !== 'newStart';
    this.#shown = 'search'; // the tree of cameras hears of it first, and tells once more what is chosen
    publish(
      'retrieveSearchMetadata',
      first.server,
      [...this.#cameras],
      [...this.#audioInputs],
      start,
      end,
      this.#clock.isOfRecorder,
      keepsMoment,
    );
  }
}
