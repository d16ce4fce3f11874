import { Repetition } from '@brinmoor/chain';
import type { Clock } from '@brinmoor/recordings';
import { clamp } from 'es-toolkit';
import { AudioDevice } from '../../../api-v2/video/AudioDevice';
import type { Camera } from '../../../api-v2/video/Camera';
import type { Metadata } from '../../../api-v2/video/Metadata';
import { publish, subscribe } from '../../core/bus';
import type { Searched } from '../../core/records';
import { _ } from '../../core/texts';
import { type Mode, mode, type SearchMode, searchMode } from '../../core/types';
import { showAlert } from '../../kit/modal/showAlert';
import { getSystem } from '../../state/queries';
import { state } from '../../state/state';
import { checkSession } from '../../systems/keepAlive';
import { clockOf } from '../clockOf';
import { isWithin } from '../isWithin';
import { listSelected } from '../selected';
import { filterInvalidInputs, hasSameInputs, selectInputs, takeAlong } from './inputs';
import { Player } from './Player';
import { PlayText } from './PlayText';
import { isPlayerShown, showCameras } from './panels';
import { Recordings } from './Recordings';
import { type Range, shiftRange, zoomAround, zoomRange } from './ranges';
import { refusals } from './refusals';
import { SearchViews } from './SearchViews';
import { Thumbnails } from './Thumbnails';
import { playing, standing, type Wish } from './wishes';

/** Milliseconds between two signs of life to the sessions that nobody uses. */
const KEEP_ALIVE_PERIOD = 60_000;

type Wanted = Omit<Searched, 'metadata'>;

/** What has been asked for. Until it is answered, the search before stays in effect, with all that can be done with it. */
type Awaited = Wanted & {
  /** Where it is to begin, if it has that time. `moment`: where the user has gone by then. Else it begins at its start. */
  from: Date | 'moment';
  wish: Wish;
  /** The only camera that the user wants to see of it. */
  only?: Camera;
  /** `failed`: it is asked for again by itself. */
  is: 'asked' | 'failed';
  /** Whether it is the search in effect once more, since the web service has lost that. */
  readonly isRepeated: boolean;
};

/**
 * Searches the recordings of a system, and tells everybody of it. It alone writes `state.searched`: as a whole, when the answer
 * has come.
 */
export class SearchRun {
  #mode: Mode = state.modes.main;
  /** The kind of search that the panels have been laid out for. */
  #kind: SearchMode = state.modes.search;
  #awaited: Awaited | undefined;
  /** The log-in under which anything was asked last. */
  #login = '';
  /** What was searched last in each kind of search, each of which has cameras of its own. */
  readonly #cameras: Record<SearchMode, readonly Camera[]> = { timeline: [], thumbnail: [] };
  readonly #text = new PlayText();
  readonly #recordings = new Recordings();
  readonly #views = new SearchViews();
  readonly #player = new Player({
    views: this.#views,
    text: this.#text,
    getAwaited: () => this.#awaited,
    onWish: (wish) => this.#play(wish),
    onFailure: (wish, errorText) => this.#onLost(wish, errorText),
  });
  readonly #thumbnails = new Thumbnails(
    () => this.#awaited !== undefined,
    (errorText) => this.#onLost(standing, errorText),
  );
  /** How often in a row nothing has come of what was asked for, although its system answers. */
  #failures = 0;
  readonly #repetition = new Repetition({
    owner: '',
    getState: () => (this.#awaited?.is === 'failed' && this.#mode === mode.search ? 'failed' : 'known'),
    ask: () => this.#searchAgain(),
  });
  /** Who has played from a thumbnail wants to watch, until the thumbnails are shown again. */
  #isWatching = false;

  constructor() {
    subscribe('modeChange', (changed) => this.#changeMode(changed));
    subscribe(
      'retrieveSearchMetadata',
      (server, cameras, audioInputs, start, end, isServerTime, keepsMoment) => {
        const clock = clockOf(server, isServerTime);
        const wanted = { server, ...filterInvalidInputs(cameras, audioInputs), start, end, clock };
        // One that is still awaited hands on where it was to begin.
        this.#askFor(wanted, keepsMoment ? (this.#awaited?.from ?? 'moment') : start);
      },
    );
    subscribe('updateSearchInputsSelections', (...areSelected) => this.#select(...areSelected));
    subscribe('panelZoomed', () => isPlayerShown() && announceSelection());
    subscribe('updateSearchFramesForTime', (time) => this.#recordings.showStills(time));
    subscribe('setSearchPosition', (time, startsPlaying) => this.#seek(time, startsPlaying));
    subscribe('shiftSearch', (direction) => {
      this.#changeRange((range, clock) => shiftRange(range, direction, clock));
    });
    subscribe('zoomSearch', (isIn) => {
      if (!isIn) this.#player.hold(); // whoever looks further around goes on with the picture that they see
      const moment = this.#moment;
      this.#changeRange((range, clock) => zoomRange(range, isIn, clock, moment));
    });
    this.#followThumbnails();
    this.#followSystems();
    subscribe('searchCreated', () => this.#forgetFailures());
    subscribe('thumbnailSearchCreated', () => this.#forgetFailures());
    subscribe('panelItemsSwapped', () => this.#showStills());
    subscribe('stillFailed', () => this.#keepStills());
    setInterval(() => {
      this.#keepStills();
      this.#player.keep();
    }, KEEP_ALIVE_PERIOD);
  }

  /** The search bar is there, and search mode has been entered. */
  begin(): void {
    if (state.modes.main === mode.search) this.#enter();
  }

  #followThumbnails(): void {
    subscribe('searchModeUpdated', (kind) => this.#changeKind(kind));
    subscribe('thumbnailPlay', ({ frameTimestamp }) => {
      this.#isWatching = true;
      state.moment = new Date(frameTimestamp * 1000);
      publish('thumbnailPlayClicked', true);
      publish('searchModeChange', searchMode.timeline); // by its end, everybody shows the timeline
    });
    subscribe('thumbnailZoom', ({ frameTimestamp }, interval, isIn) => {
      this.#changeRange((range) => zoomAround(new Date(frameTimestamp * 1000), range, interval, isIn));
    });
  }

  #followSystems(): void {
    subscribe('serverLoggedOut', ({ server: { id } }) => {
      for (const kind of Object.values(searchMode)) {
        this.#cameras[kind] = this.#cameras[kind].filter(({ server }) => server.id !== id);
      }
      if (this.#awaited?.server.id === id) this.#withdraw();
      if (state.searched?.server.id !== id) return;
      this.#player.end();
      this.#thumbnails.end();
      this.#recordings.close();
      this.#isWatching = false;
      state.searched = undefined;
      state.selected = new Set();
      this.#text.say(_('No Search'));
      announceInputs();
    });
    subscribe('serverLoaded', (id, isLoaded) => {
      const { server } = this.#awaited ?? state.searched ?? {};
      if (isLoaded && server?.id === id && server.sessionId !== this.#login) this.#renew();
    });
  }

  /** Keeps open what the panels have single pictures from. */
  #keepStills(): void {
    const onLost = () => this.#recordings.isOpen && this.#renew();
    this.#recordings.keep(onLost);
    this.#thumbnails.keep(onLost);
  }

  /** The web service has lost all that was opened, as with a log-in. Whoever looks at something else finds it later. */
  #renew(): void {
    this.#recordings.close();
    if (this.#mode === mode.search) this.#searchAgain();
  }

  #changeMode(changed: Mode): void {
    if (changed === this.#mode) return;
    this.#mode = changed;
    if (changed === mode.search) this.#enter();
    else this.#player.rest();
  }

  #enter(): void {
    const isLost = !this.#awaited && !this.#recordings.isOpen; // while nobody looked
    if (this.#awaited?.is === 'failed' || isLost) this.#searchAgain();
    this.#layOut();
    this.#thumbnails.review();
    this.#keepStills();
    publish('searchModeChanged', state.modes.search);
  }

  /** Has the panels show what is selected, where the search stands. */
  #layOut(): void {
    if (!state.searched || !isPlayerShown()) return;
    const { cameras } = state.searched;
    showCameras(
      cameras.filter((camera) => state.selected.has(camera)).map((camera) => this.#views.find(camera)),
    );
    this.#player.refresh();
    this.#showStills();
  }

  /** Where nothing is played, there may yet be something to see. */
  #showStills(): void {
    if (!state.searched || state.search || !isPlayerShown()) return;
    publish('updateSearchFramesForTime', new Date(this.#player.time));
  }

  #select(areCamerasSelected: readonly boolean[], areAudioInputsSelected: readonly boolean[]): void {
    const { searched, currentPanelItems } = state;
    if (!searched) return;
    const findHeard = () => listSelected().find((input) => input instanceof AudioDevice);
    const [heard, before] = [findHeard(), state.selected];
    state.selected = new Set([
      ...searched.cameras.filter((_camera, index) => areCamerasSelected[index]),
      ...searched.audioInputs.filter((_input, index) => areAudioInputsSelected[index]),
    ]);
    const isSoundAlone =
      heard !== findHeard() && searched.cameras.every((one) => before.has(one) === state.selected.has(one));
    // Or what was added would stay behind the panel that fills the room.
    if (isPlayerShown() && currentPanelItems.zoomedPanel !== undefined && !isSoundAlone)
      publish('zoomPanel', currentPanelItems.zoomedPanel);
    this.#layOut();
    announceSelection();
    if (heard !== findHeard()) this.#player.followSound();
  }

  /** Where the user has gone, unless they have asked for a search that begins elsewhere. */
  get #moment(): Date | undefined {
    return this.#awaited?.from instanceof Date ? undefined : state.moment;
  }

  /** Another search is wanted. The one in effect rests until it is there. */
  #askFor(wanted: Wanted, from: Awaited['from']): void {
    if (wanted.cameras.length + wanted.audioInputs.length === 0) return;
    this.#player.rest();
    const wish = this.#isWatching ? playing : standing;
    this.#ask({ ...wanted, from, wish, is: 'asked', isRepeated: false });
    this.#player.tellWish();
    this.#forgetFailures();
    this.#text.sayAwaited(_('Loading…'));
    this.#thumbnails.review();
  }

  #ask(awaited: Awaited): void {
    awaited.is = 'asked';
    this.#awaited = awaited;
    this.#login = awaited.server.sessionId;
    this.#recordings.ask(awaited, (status, metadata) => {
      if (metadata) this.#adopt(awaited, metadata);
      else void this.#onFailure(awaited, status.errorText);
    });
  }

  #searchAgain(): void {
    const awaited = this.#awaited ?? this.#repeat();
    if (awaited) this.#ask(awaited);
  }

  /** The search in effect once more, from where it stands. */
  #repeat(wish = this.#player.wish): Awaited | undefined {
    return state.searched && { ...state.searched, from: 'moment', wish, is: 'failed', isRepeated: true };
  }

  #withdraw(): void {
    this.#awaited = undefined;
    this.#recordings.withdraw();
    this.#text.sayAwaited(undefined);
  }

  /** The answer has come. From now on, all that the user sees is of this search. */
  #adopt(
    { server, cameras, audioInputs, start, end, clock, wish, only, ...awaited }: Awaited,
    metadata: Metadata,
  ): void {
    const isOther = state.searched !== undefined && !hasSameInputs(state.searched, { cameras, audioInputs });
    if (awaited.from instanceof Date) state.moment = +awaited.from === +start ? undefined : awaited.from;
    else if (isOther) state.moment = this.#player.momentForOthers;
    const from = findMoment({ start, end });
    this.#awaited = undefined;
    this.#player.end();
    this.#thumbnails.end();
    const { searched, selected } = state;
    this.#cameras[cameras.length > 1 ? searchMode.timeline : this.#kind] = cameras;
    state.searched = { server, cameras, audioInputs, start, end, clock, metadata };
    state.selected = selectInputs(state.searched, searched, selected, only);
    if (!awaited.isRepeated) announceInputs();
    if (this.#kind === searchMode.timeline) this.#player.open(from, wish);
    this.#layOut();
    publish(
      'searchMetadataRetrieved',
      metadata,
      new Date(start),
      new Date(end),
      clock.isOfRecorder,
      server.gmtOffset,
    );
    this.#player.tellTime(from);
    this.#thumbnails.review();
    this.#text.sayAwaited(undefined);
  }

  /**
   * Asks again by itself for what has failed. Without its log-in a system refuses everything, and so that is looked at first: the
   * next one begins the search anew. What is refused all the same is withdrawn, and the user told why.
   */
  async #onFailure(awaited: Awaited, errorText = ''): Promise<void> {
    awaited.is = 'failed';
    const refusal = refusals[errorText];
    this.#explainFailure();
    const system = getSystem(awaited.server.id);
    const holds = system !== undefined && (await checkSession(system));
    if (this.#awaited !== awaited || awaited.is !== 'failed') return; // it was asked for again, or something else was
    if (!refusal || !holds) {
      this.#failures = holds ? this.#failures + 1 : 0;
      this.#explainFailure();
      this.#repetition.follow();
      return;
    }
    this.#withdraw();
    this.#player.tellWish();
    if (!state.searched) this.#text.say(_('No Search'));
    this.#thumbnails.review();
    showAlert(refusal());
    publish('searchRefused');
  }

  #explainFailure(): void {
    if (this.#mode !== mode.search) return;
    const text = this.#failures > 1 ? _('Loading has failed') : _('Connecting…');
    this.#text.sayAwaited(text);
    this.#thumbnails.explain(text);
  }

  #forgetFailures(): void {
    this.#failures = 0;
    this.#repetition.follow(); // or the next pause would be as long as the last one
  }

  /** The web service has lost the search that is in effect. */
  #onLost(wish: Wish, errorText?: string): void {
    const repeated = this.#awaited ? undefined : this.#repeat(wish); // or another one comes anyway
    this.#awaited ??= repeated;
    this.#player.end();
    this.#showStills();
    if (repeated) void this.#onFailure(repeated, errorText);
  }

  #changeRange(choose: (range: Range, clock: Clock) => Range | undefined): void {
    const base = this.#awaited ?? state.searched;
    const range = base && choose(base, base.clock);
    if (range) request({ ...base, ...range });
    else if (base) showAlert(_('Search exceeds 7 days'));
  }

  #seek(time: Date, startsPlaying: boolean): void {
    if (!isPlayerShown()) return;
    const { searched } = state;
    const from = searched ? new Date(clamp(+time, +searched.start, +searched.end)) : time;
    if (!this.#play(startsPlaying ? playing : standing, from) || !searched) return;
    if (time >= searched.end) this.#text.say(_('At END'));
    this.#player.tellTime(from);
  }

  /**
   * Opens what the user wants to see, or has them wait for it. Tells whether there is anything.
   *
   * @param time where they have gone, if anywhere
   */
  #play(wish: Wish, time?: Date): boolean {
    const { searched } = state;
    const isOpen = searched !== undefined && this.#recordings.isOpen;
    if (isOpen && this.#awaited?.isRepeated) this.#withdraw(); // it may well be there again
    const awaited = this.#awaited ?? (isOpen ? undefined : this.#repeat());
    if (awaited) {
      awaited.wish = wish;
      // Whoever moves through one search while another one is awaited goes on in that from there.
      if (time) awaited.from = 'moment';
    }
    if (isOpen) {
      this.#player.open(time ?? findMoment(searched), wish);
      this.#layOut();
    } else {
      if (time) state.moment = time;
      if (awaited?.is === 'failed') this.#ask(awaited);
    }
    return isOpen || awaited !== undefined;
  }

  /** Moves to the other kind of search, with the one camera that the user has had there. */
  #changeKind(kind: SearchMode): void {
    if (kind === this.#kind) return;
    if (kind === searchMode.thumbnail) this.#isWatching = false;
    this.#kind = kind;
    this.#player.end();
    this.#thumbnails.end();
    const base = this.#awaited ?? state.searched;
    if (!base) return;
    // Cameras of another system may have the same ids.
    const own = this.#cameras[kind].filter(({ server }) => server.id === base.server.id);
    const wanted = { ...base, cameras: takeAlong(base.cameras, kind, own) };
    const isInEffect = state.searched !== undefined && isSameSearch(wanted, state.searched);
    if (isInEffect && this.#awaited) this.#withdraw();
    if (wanted.cameras.length > 0 && !isInEffect && !isSameSearch(wanted, base)) {
      request(wanted);
      if (this.#awaited && base.cameras.length === 1) this.#awaited.only = base.cameras[0];
    } else if (base.cameras.length === 1) {
      publish('tickSearchInputs', [...wanted.cameras], [...wanted.audioInputs]);
    }
    if (kind === searchMode.timeline) this.#seek(findMoment(base, this.#moment), this.#isWatching);
    else this.#thumbnails.review();
  }
}

/** Where a range is to be played from, if the user has gone anywhere in it. */
const findMoment = (range: Range, moment = state.moment): Date =>
  isWithin(moment, range) ? moment : range.start;

/** Asks for another search as everybody does, so that the user's choice goes along. */
const request = ({ server, cameras, audioInputs, start, end, clock }: Wanted): void =>
  publish(
    'retrieveSearchMetadata',
    server,
    [...cameras],
    [...audioInputs],
    start,
    end,
    clock.isOfRecorder,
    true,
  );

const isSameSearch = (one: Wanted, other: Wanted): boolean =>
  hasSameInputs(one, other) && +one.start === +other.start && +one.end === +other.end;

function announceInputs(): void {
  const { cameras = [], audioInputs = [] } = state.searched ?? {};
  publish('searchInputsSet', [...cameras], [...audioInputs]);
  announceSelection();
}

function announceSelection(): void {
  const { cameras = [], audioInputs = [] } = state.searched ?? {};
  const selected = listSelected();
  publish(
    'searchInputsSelectionsUpdated',
    cameras.map((camera) => selected.includes(camera)),
    [...cameras],
    audioInputs.map((input) => selected.includes(input)),
    [...audioInputs],
  );
}
