import { getMetadata } from '../../../api-v2/metadata/getMetadata';
import type { ResponseStatus } from '../../../api-v2/ResponseStatus';
import type { Server } from '../../../api-v2/Server';
import { getSearch } from '../../../api-v2/search/getSearch';
import { Metadata } from '../../../api-v2/video/Metadata';
import type { Search } from '../../../api-v2/video/Search';
import { publish, subscribe } from '../../core/bus';
import { SearchClock } from '../../core/SearchClock';
import { _ } from '../../core/texts';
import { mode, type PlayState, playState, type SearchMode, searchMode } from '../../core/types';
import { isView } from '../../items/isView';
import { showAlert } from '../../kit/modal/showAlert';
import { state } from '../../state/state';
import { RecordingSession } from '../RecordingSession';
import { stretchesOf } from '../stretches';
import { ChosenInputs, type EndedView } from './ChosenInputs';
import { Playback } from './Playback';
import { findPanel, isPlayerShown, listCameraPanels } from './panels';
import { type Range, shiftRange, zoomAround, zoomRange } from './ranges';
import { type Subject, Thumbnails } from './Thumbnails';
import { tellOfFailure } from './tellOfFailure';
import { faster, NORMAL_SPEED, playing, type StepSize, slower, standing, type Wish } from './wishes';

/** Milliseconds between two signs of life to the sessions that nobody uses. */
const KEEP_ALIVE_PERIOD = 60_000;
/** Milliseconds by which a still may lie beside what was recorded. */
const STILL_TOLERANCE = 1000;

/** What is searched, and under which log-in. */
type Searched = Range & { readonly server: Server; readonly login: string };

/** What is known of the recordings in the range. */
type Found =
  | { readonly is: 'none' | 'failed' }
  | { readonly is: 'asked'; readonly session: RecordingSession<Metadata> }
  | { readonly is: 'known'; readonly session: RecordingSession<Metadata>; readonly metadata: Metadata };

/**
 * `waiting`: for what was recorded; a search follows. `empty`: it has found nothing to play. `lost`: it has ended without us, and
 * is opened anew when it is used again.
 */
type Stage =
  | { readonly is: 'none' | 'empty' | 'lost' }
  | { readonly is: 'waiting'; wish: Wish }
  | { readonly is: 'creating'; wish: Wish; readonly session: RecordingSession<Search> }
  | { readonly is: 'open'; readonly playback: Playback; readonly session: RecordingSession<Search> };

/** Searches the recordings of a system, plays what it has found, and tells everybody of it. */
export class SearchRun {
  readonly #inputs = new ChosenInputs();
  readonly #thumbnails = new Thumbnails(() => this.#findSubject());
  #mode = state.modes.main;
  #searched: Searched | undefined;
  #found: Found = { is: 'none' };
  #stage: Stage = { is: 'none' };
  /** Where the next search begins. */
  #from = new Date();
  /** What the user was told last of where the search stands. */
  #shown = new Date();
  /** Whether the user looks at other times than that of the open search, and so begins another one soon. */
  #isLeft = false;
  #endedViews: EndedView[] = [];
  /** Where the user has left the timeline for the thumbnails. */
  #left = new Date();
  /** Who has played from a thumbnail wants to watch, until the thumbnails are shown again. */
  #isWatching = false;
  /** Whether the user has just pressed a button that starts a search, and so means no change of its speed. */
  #isStarting = false;

  constructor() {
    subscribe('modeChange', (changed) => this.#changeMode(changed));
    subscribe('retrieveSearchMetadata', (server, cameras, audioInputs, start, end, isServerTime) => {
      this.#inputs.replace(cameras, audioInputs);
      this.#search(server, { start, end }, new SearchClock(isServerTime, server.gmtOffset));
    });
    subscribe('updateSearchInputsSelections', (...areSelected) => this.#select(...areSelected));
    subscribe('updateSearchFramesForTime', (time) => {
      this.#isLeft = true;
      this.#showStills(time);
    });
    subscribe('setSearchPosition', (time, startsPlaying) => this.#seek(time, startsPlaying));
    subscribe('shiftSearch', (direction) => {
      this.#changeRange((range, clock) => shiftRange(range, direction, clock));
    });
    subscribe('zoomSearch', (isIn) => this.#changeRange((range, clock) => zoomRange(range, isIn, clock)));
    subscribe('searchModeUpdated', (kind) => this.#changeKind(kind));
    subscribe('thumbnailPlay', ({ frameTimestamp }) => this.#playFrom(new Date(frameTimestamp * 1000)));
    subscribe('thumbnailZoom', ({ frameTimestamp }, interval, isIn) => {
      this.#changeRange((range) => zoomAround(new Date(frameTimestamp * 1000), range, interval, isIn));
    });
    this.#followPlayback();
    this.#followSystems();
    setInterval(() => this.#keepAlive(), KEEP_ALIVE_PERIOD);
  }

  /** The search bar is there, and search mode has been entered. */
  begin(): void {
    if (state.modes.main === mode.search) this.#enter();
  }

  #followPlayback(): void {
    subscribe('playStateChange', (changed) => isPlayerShown() && this.#followPlayState(changed));
    subscribe('changeSearchSpeed', (speed) => this.#play(speed));
    subscribe('speedUpSearch', () => this.#changeSpeed(faster));
    subscribe('slowDownSearch', () => this.#changeSpeed(slower));
    subscribe('stepSearch', (size) => this.#step(size));
    subscribe('panelPtzActionPerformed', (panel) => {
      const isResting = this.#stage.is === 'open' && this.#stage.playback.wantedSpeed === 0;
      if (isResting && isPlayerShown()) publish('loadFramePanel', panel);
    });
  }

  #followSystems(): void {
    subscribe('serverLoggedOut', ({ server }) => {
      if (this.#searched?.server.id === server.id) {
        this.#endSearch();
        this.#endMetadata();
        this.#thumbnails.end();
        this.#searched = undefined;
        this.#isWatching = false;
      }
      this.#inputs.drop(server.id);
    });
    subscribe('serverLoaded', (id, isLoaded) => {
      const isSearched = isLoaded && this.#searched?.server.id === id;
      if (isSearched && this.#searched?.login !== this.#searched?.server.sessionId) this.#lose();
    });
  }

  #changeMode(changed: typeof state.modes.main): void {
    if (changed === this.#mode) return;
    this.#mode = changed;
    if (changed === mode.search) this.#enter();
    else if (this.#stage.is === 'open') this.#stage.playback.play(0);
    else if ('wish' in this.#stage) this.#stage.wish = standing;
  }

  #enter(): void {
    if (this.#stage.is === 'lost') this.#searchAgain(standing);
    this.#layOut();
    publish('searchModeChanged', state.modes.search);
  }

  /** Asks what was recorded in a range, and then plays from its start, or from another time in it. */
  #search(
    server: Server,
    { start, end }: Range,
    clock: SearchClock,
    from = start,
    wish = this.#isWatching ? playing : standing,
  ): void {
    this.#endSearch();
    this.#endMetadata();
    this.#searched = { server, start, end, login: server.sessionId };
    this.#from = from;
    this.#shown = from;
    state.searchClock = clock;
    const { sources } = this.#inputs;
    if (sources.length === 0) return;
    const session = new RecordingSession<Metadata>(
      server,
      (callback) => getMetadata(callback, sources, clock.instantOf(start), clock.instantOf(end)),
      (status, metadata) => {
        if (metadata) this.#onMetadata(session, metadata);
        else this.#onNoMetadata(status);
      },
    );
    this.#found = { is: 'asked', session };
    if (this.#inputs.mode === searchMode.timeline) this.#stage = { is: 'waiting', wish };
    else this.#thumbnails.renew();
  }

  /** Moves to the other kind of search with the one camera that the user has had there. */
  #changeKind(kind: SearchMode): void {
    if (kind === this.#inputs.mode) return;
    this.#endSearch();
    this.#thumbnails.end();
    this.#inputs.changeMode(kind);
    if (kind === searchMode.thumbnail) {
      this.#left = this.#shown;
      this.#isWatching = false;
    }
    const searched = this.#searched;
    if (!searched) return;
    const isBack = kind === searchMode.timeline && searched.start < this.#left && this.#left <= searched.end;
    this.#search(searched.server, searched, state.searchClock, isBack ? this.#left : searched.start);
  }

  #findSubject(): Subject | undefined {
    const [camera] = this.#inputs.cameras;
    if (!this.#searched || !camera || this.#found.is === 'failed') return undefined;
    const { start, end } = this.#searched;
    return this.#inputs.mode === searchMode.thumbnail
      ? { camera: camera.sourceCamera, start, end }
      : undefined;
  }

  #playFrom(time: Date): void {
    this.#isWatching = true;
    publish('thumbnailPlayClicked', true);
    publish('searchModeChange', searchMode.timeline); // whoever shows the kinds of search has them changed by now
    this.#seek(time, true);
  }

  #searchAgain(wish: Wish, from = this.#shown): void {
    if (this.#searched) this.#search(this.#searched.server, this.#searched, state.searchClock, from, wish);
  }

  #changeRange(choose: (range: Range, clock: SearchClock) => Range | undefined): void {
    const searched = this.#searched;
    if (!searched) return;
    this.#endSearch(); // also where the new range is refused
    const range = choose(searched, state.searchClock);
    if (range) this.#search(searched.server, range, state.searchClock);
    else showAlert(_('Search exceeds 7 days'));
  }

  #onMetadata(session: RecordingSession<Metadata>, metadata: Metadata): void {
    this.#found = { is: 'known', session, metadata };
    if (state.modes.main === mode.search) {
      this.#layOut();
      this.#inputs.announceSelection();
      publish('updateSearchFramesForTime', new Date(this.#from));
    }
    this.#tellMetadata(metadata);
    if (this.#stage.is === 'waiting') this.#create(this.#stage.wish);
  }

  #onNoMetadata({ errorText }: ResponseStatus): void {
    this.#found = { is: 'failed' };
    this.#stage = { is: 'none' };
    if (this.#inputs.mode === searchMode.thumbnail) this.#thumbnails.renew(); // there are none of this range
    this.#tellMetadata(new Metadata()); // or the rows would show another range than the fields
    this.#tellPlayState(playState.pause);
    if (errorText === 'A timeout has occurred requesting metadata.') {
      showAlert(
        `${_('The search request timed out. ')}\n${_('Please modify your search to span a smaller time range and try again.')}`,
      );
    } else if (errorText === 'No permission to search.') {
      showAlert(_('You do not have permission to search.'));
    } else tellOfFailure();
  }

  #tellMetadata(metadata: Metadata): void {
    if (!this.#searched) return;
    const { start, end } = this.#searched;
    const { isServerTime, offset } = state.searchClock;
    publish('searchMetadataRetrieved', metadata, new Date(start), new Date(end), isServerTime, offset);
  }

  #create(wish: Wish): void {
    this.#endSearch();
    const { sources } = this.#inputs;
    if (!this.#searched || sources.length === 0) return;
    const { server, end } = this.#searched;
    const { searchClock } = state;
    const session = new RecordingSession<Search>(
      server,
      (callback) =>
        getSearch(callback, sources, searchClock.instantOf(this.#from), searchClock.instantOf(end), true),
      (_status, search) => this.#onSearch(session, search),
    );
    this.#stage = { is: 'creating', wish, session };
  }

  #onSearch(session: RecordingSession<Search>, search: Search | undefined): void {
    if (this.#stage.is !== 'creating') return;
    const { wish } = this.#stage;
    const views = this.#endedViews;
    this.#endedViews = [];
    if (!search) {
      this.#stage = { is: 'none' };
      this.#tellPlayState(playState.pause);
      tellOfFailure();
      return;
    }
    if (search.frames <= 0 && !search.frameInfo?.audio) {
      this.#stage = { is: 'empty' };
      void session.end();
      for (const { panel } of listCameraPanels()) publish('displayNoVideo', panel);
      this.#tellPlayState(playState.pause);
      return;
    }
    const playback = new Playback({
      search,
      wish,
      onLost: () => this.#lose(),
      onTime: (instant) => this.#isLeft || this.#tellTime(state.searchClock.timeOf(instant)),
      playSound: (isPlaying) => this.#playSound(isPlaying),
    });
    this.#isLeft = false;
    this.#stage = { is: 'open', playback, session };
    publish('searchCreated', search);
    for (const { camera, kind, rectangle } of views) {
      const panel = findPanel(camera);
      if (panel !== undefined) publish('createPanelDigitalPtz', panel, kind, rectangle);
    }
    if (wish.speed !== 0) this.#playSound(true);
    this.#tellPlayState(wish.speed === 0 ? playState.pause : playState.play);
  }

  /** Ends the search that is open or on its way. What was recorded is still known. */
  #endSearch(): void {
    const ended = this.#stage;
    this.#stage = { is: 'none' }; // before anybody hears of it: the pause that follows is no wish of the user
    this.#endedViews.push(...this.#inputs.takeViews());
    if (ended.is === 'creating') void ended.session.end();
    if (ended.is !== 'open') return;
    ended.playback.end();
    if (isPlayerShown()) {
      this.#playSound(false);
      for (const { panel, camera } of listCameraPanels()) {
        if (isView(camera)) publish('destroyPanelDigitalPtz', panel);
      }
      publish('changePlayState', playState.pause);
    }
    publish('updatePlayStateDisplay', _('No Search'));
    void ended.session.end();
    publish('searchSpeedChanged', 0);
    publish('searchDestroyed');
  }

  #endMetadata(): void {
    if ('session' in this.#found) void this.#found.session.end();
    if (this.#found.is === 'known') this.#found.metadata.sessionId = ''; // others may still hold it
    this.#found = { is: 'none' };
  }

  /** The web service doesn't know the search any more. */
  #lose(): void {
    if (!['open', 'creating', 'waiting'].includes(this.#stage.is)) return;
    this.#endSearch();
    this.#endMetadata();
    this.#stage = { is: 'lost' };
    if (state.modes.main === mode.search) tellOfFailure();
  }

  #seek(time: Date, startsPlaying: boolean): void {
    const searched = this.#searched;
    if (!searched || !isPlayerShown()) return;
    const isAtEnd = time >= searched.end;
    const from = isAtEnd ? searched.end : time;
    const wish = startsPlaying ? playing : standing;
    if (this.#stage.is === 'waiting') {
      this.#from = from;
      this.#stage.wish = wish;
    } else if (this.#found.is === 'known') {
      this.#from = from;
      this.#create(wish);
      this.#layOut();
    } else this.#searchAgain(wish, from);
    if (isAtEnd) publish('updatePlayStateDisplay', _('At END'));
    this.#tellTime(from);
    publish('updateSearchFramesForTime', time);
  }

  #followPlayState(changed: PlayState): void {
    const wanted = this.#wantedSpeed;
    if (changed === playState.pause) {
      if (wanted !== 0) this.#play(0);
      return;
    }
    this.#isStarting = true;
    queueMicrotask(() => {
      this.#isStarting = false;
    });
    if (wanted === 0) this.#play(NORMAL_SPEED);
  }

  get #wantedSpeed(): number {
    if (this.#stage.is === 'open') return this.#stage.playback.wantedSpeed;
    return 'wish' in this.#stage ? this.#stage.wish.speed : 0;
  }

  #play(speed: number): void {
    const stage = this.#stage;
    if (speed !== 0) this.#isLeft = false;
    if (stage.is === 'open') stage.playback.play(speed);
    else if ('wish' in stage) stage.wish = speed === 0 ? standing : { speed };
    else if (speed !== 0 && this.#found.is === 'known') {
      this.#create({ speed });
      this.#layOut();
    } else if (speed !== 0) this.#searchAgain({ speed });
  }

  #changeSpeed(change: (speed: number) => number): void {
    const speed = this.#wantedSpeed;
    if (speed !== 0 && !this.#isStarting) this.#play(change(speed));
  }

  #step(size: StepSize): void {
    const stage = this.#stage;
    if (stage.is === 'empty') publish('changePlayState', playState.play);
    if (stage.is !== 'open' && !('wish' in stage)) return;
    if (this.#wantedSpeed !== 0) publish('changePlayState', playState.pause);
    if (stage.is === 'open') stage.playback.step(size);
    else stage.wish = { speed: 0, step: size };
  }

  #select(areCamerasSelected: boolean[], areAudioInputsSelected: boolean[]): void {
    const { heard } = this.#inputs;
    this.#inputs.select(areCamerasSelected, areAudioInputsSelected);
    this.#layOut();
    this.#inputs.announceSelection();
    if (heard !== this.#inputs.heard && this.#stage.is === 'open') this.#playSound(this.#wantedSpeed !== 0);
  }

  #layOut(): void {
    this.#inputs.showSelected();
    if (isPlayerShown() && this.#stage.is === 'open') this.#stage.playback.refresh();
  }

  #playSound(isPlaying: boolean): void {
    if (!isPlayerShown()) return;
    const { heard } = this.#inputs;
    if (isPlaying && heard) publish('attachAudioInput', heard);
    else publish('detachAudioInput');
  }

  #tellPlayState(changed: PlayState): void {
    if (isPlayerShown()) publish('changePlayState', changed);
  }

  #tellTime(reported: Date): void {
    if (!isPlayerShown()) return;
    const time = reported < this.#from ? this.#from : reported;
    this.#shown = time;
    const { isServerTime, offset } = state.searchClock;
    publish('searchTimeUpdated', new Date(time), isServerTime, offset);
    for (const { panel, camera } of listCameraPanels()) {
      if (camera.server.osd) publish('setSearchOsd', panel, new Date(time));
    }
  }

  /** Shows the recorded frames of a time without moving the search. */
  #showStills(time: Date): void {
    if (this.#found.is !== 'known' || !this.#found.metadata.sessionId) return;
    const { metadata } = this.#found;
    const instant = state.searchClock.instantOf(time);
    const stretches = stretchesOf(metadata);
    for (const { panel, camera } of listCameraPanels()) {
      if (stretches.isRecorded(camera, instant, STILL_TOLERANCE)) {
        publish('displayMetadataFrame', panel, metadata, new Date(time));
      } else publish('displayNoVideo', panel);
    }
  }

  #keepAlive(): void {
    if (this.#found.is === 'known') this.#found.metadata.notifyUse();
    if (this.#stage.is === 'open') this.#stage.playback.keep();
    this.#thumbnails.keep();
  }
}
