import { Repetition } from '@brinmoor/chain';
import { clamp } from 'es-toolkit';
import type { ResponseStatus } from '../../../api-v2/ResponseStatus';
import type { Server } from '../../../api-v2/Server';
import { Metadata } from '../../../api-v2/video/Metadata';
import { publish, subscribe } from '../../core/bus';
import { SearchClock } from '../../core/SearchClock';
import { _ } from '../../core/texts';
import { type Mode, mode, type SearchMode, searchMode } from '../../core/types';
import { showAlert } from '../../kit/modal/showAlert';
import { getSystem } from '../../state/queries';
import { state } from '../../state/state';
import { checkSession } from '../../systems/keepAlive';
import { ChosenInputs } from './ChosenInputs';
import { Player } from './Player';
import { areThumbnailsShown, isPlayerShown } from './panels';
import { Recordings } from './Recordings';
import { type Range, shiftRange, zoomAround, zoomRange } from './ranges';
import { type Subject, Thumbnails } from './Thumbnails';
import { playing, standing, type Wish } from './wishes';

/** Milliseconds between two signs of life to the sessions that nobody uses. */
const KEEP_ALIVE_PERIOD = 60_000;

/** What is searched, and under which log-in. */
type Searched = Range & { readonly server: Server; readonly login: string };

/** What only the user can change, and what they are told of it. */
const refusals: Readonly<Record<string, () => string>> = {
  'A timeout has occurred requesting metadata.': () => {
    const advice = _('Please modify your search to span a smaller time range and try again.');
    return `${_('The search request timed out. ')}\n${advice}`;
  },
  'No permission to search.': () => _('You do not have permission to search.'),
};

/** Searches the recordings of a system, and tells everybody of it: first what was recorded, then what can be played of it. */
export class SearchRun {
  #mode: Mode = state.modes.main;
  #searched: Searched | undefined;
  readonly #inputs = new ChosenInputs();
  readonly #recordings = new Recordings();
  readonly #player = new Player({
    inputs: this.#inputs,
    onWish: (wish) => this.#playFrom(this.#player.time, wish),
    onFailure: (wish) => void this.#onFailure(wish),
  });
  readonly #thumbnails = new Thumbnails(
    () => this.#findSubject(),
    () => void this.#onFailure(),
  );
  /** What is to be played once the web service answers again. */
  #failed: { readonly from: Date; readonly wish: Wish } | undefined;
  readonly #repetition = new Repetition({
    owner: '',
    getState: () => (this.#failed && this.#mode === mode.search ? 'failed' : 'known'),
    ask: () => this.#searchAgain(),
  });
  /** Where the user has left the timeline for the thumbnails. */
  #left = new Date();
  /** Who has played from a thumbnail wants to watch, until the thumbnails are shown again. */
  #isWatching = false;

  constructor() {
    subscribe('modeChange', (changed) => this.#changeMode(changed));
    subscribe('retrieveSearchMetadata', (server, cameras, audioInputs, start, end, isServerTime) => {
      this.#inputs.replace(cameras, audioInputs);
      this.#search(server, { start, end }, new SearchClock(isServerTime, server.gmtOffset));
    });
    subscribe('updateSearchInputsSelections', (...areSelected) => {
      const { heard } = this.#inputs;
      this.#inputs.select(...areSelected);
      this.#layOut();
      this.#inputs.announceSelection();
      if (heard !== this.#inputs.heard) this.#player.playSound();
    });
    subscribe('updateSearchFramesForTime', (time) => this.#recordings.showStills(time));
    subscribe('setSearchPosition', (time, startsPlaying) => this.#seek(time, startsPlaying));
    subscribe('shiftSearch', (direction) => {
      this.#changeRange((range, clock) => shiftRange(range, direction, clock));
    });
    subscribe('zoomSearch', (isIn) => this.#changeRange((range, clock) => zoomRange(range, isIn, clock)));
    this.#followThumbnails();
    this.#followSystems();
    setInterval(() => {
      for (const kept of [this.#recordings, this.#player, this.#thumbnails]) kept.keep();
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
      publish('thumbnailPlayClicked', true);
      publish('searchModeChange', searchMode.timeline); // by its end, everybody shows the timeline
      this.#seek(new Date(frameTimestamp * 1000), true);
    });
    subscribe('thumbnailZoom', ({ frameTimestamp }, interval, isIn) => {
      this.#changeRange((range) => zoomAround(new Date(frameTimestamp * 1000), range, interval, isIn));
    });
  }

  #followSystems(): void {
    subscribe('serverLoggedOut', ({ server }) => {
      if (this.#searched?.server.id === server.id) {
        this.#forget();
        this.#thumbnails.end();
        this.#searched = undefined;
        this.#isWatching = false;
      }
      this.#inputs.drop(server.id);
    });
    subscribe('serverLoaded', (id, isLoaded) => {
      const searched = this.#searched;
      if (!isLoaded || searched?.server.id !== id || searched.login === searched.server.sessionId) return;
      if (this.#mode === mode.search && (this.#failed || this.#player.hasSearch || areThumbnailsShown()))
        this.#searchAgain();
      else this.#forget();
    });
  }

  #changeMode(changed: Mode): void {
    if (changed === this.#mode) return;
    this.#mode = changed;
    if (changed === mode.search) this.#enter();
    else this.#player.rest();
  }

  #enter(): void {
    if (this.#recordings.stage === 'none' || this.#failed) this.#searchAgain(); // it was lost while nobody looked
    this.#layOut();
    this.#thumbnails.review();
    publish('searchModeChanged', state.modes.search);
  }

  #layOut(): void {
    this.#inputs.showSelected();
    this.#player.refresh();
  }

  /** Asks what was recorded in a range, and then plays from its start, or from another time in it. */
  #search(
    server: Server,
    range: Range,
    clock: SearchClock,
    from = range.start,
    wish = this.#isWatching ? playing : standing,
  ): void {
    this.#forget();
    this.#searched = { server, start: range.start, end: range.end, login: server.sessionId };
    state.searchClock = clock;
    const { sources } = this.#inputs;
    if (sources.length === 0) return;
    this.#recordings.ask(server, sources, range, (status, metadata) => {
      if (metadata) this.#onMetadata(metadata);
      else void this.#onNoMetadata(status);
    });
    if (state.searched.kind === searchMode.timeline) this.#player.wait(from, wish);
    else this.#thumbnails.renew();
  }

  #searchAgain({ from, wish } = this.#failed ?? { from: this.#player.time, wish: this.#player.wish }): void {
    if (this.#searched) this.#search(this.#searched.server, this.#searched, state.searchClock, from, wish);
  }

  #changeRange(choose: (range: Range, clock: SearchClock) => Range | undefined): void {
    if (!this.#searched) return;
    this.#player.end(); // also where the new range is refused
    const range = choose(this.#searched, state.searchClock);
    if (range) {
      this.#search(this.#searched.server, range, state.searchClock);
      return;
    }
    if (isPlayerShown()) publish('updateSearchFramesForTime', new Date(this.#player.time)); // where the ended one has stood
    showAlert(_('Search exceeds 7 days'));
  }

  #onMetadata(metadata: Metadata): void {
    if (state.modes.main === mode.search) {
      this.#layOut();
      this.#inputs.announceSelection();
      publish('updateSearchFramesForTime', new Date(this.#player.time));
    }
    this.#tellMetadata(metadata);
    this.#player.tellTime(this.#player.time); // also where no search can be opened
    if (this.#searched && this.#player.isWaiting) this.#player.open(this.#searched.server, this.#searched);
  }

  async #onNoMetadata({ errorText }: ResponseStatus): Promise<void> {
    const { wish } = this.#player;
    if (this.#mode === mode.search) {
      if (state.searched.kind === searchMode.thumbnail) this.#thumbnails.renew(); // there are none of this range
      this.#inputs.showSelected();
      this.#tellMetadata(new Metadata()); // or the rows would show another range than the fields
      this.#player.tellTime(this.#player.time);
      this.#player.tellPause();
    }
    const refusal = refusals[errorText];
    const holds = await this.#onFailure(wish, refusal !== undefined);
    if (!refusal || !holds) return;
    publish('updatePlayStateDisplay', _('No Search'));
    showAlert(refusal());
  }

  #tellMetadata(metadata: Metadata): void {
    if (!this.#searched) return;
    const { start, end } = this.#searched;
    const { isServerTime, offset } = state.searchClock;
    publish('searchMetadataRetrieved', metadata, new Date(start), new Date(end), isServerTime, offset);
  }

  /**
   * Searches again by itself what has failed, from where it stood. Without its log-in a system refuses everything, and so that is
   * looked at first: the next one begins the search anew. Tells whether the log-in holds.
   *
   * @param isRefused whether there is no use in that while the log-in holds
   */
  async #onFailure(wish = standing, isRefused = false): Promise<boolean> {
    const failed = { from: this.#player.time, wish };
    const system = this.#searched && getSystem(this.#searched.server.id);
    this.#player.end();
    this.#failed = failed;
    if (this.#mode === mode.search) publish('updatePlayStateDisplay', _('Connecting…'));
    const holds = system !== undefined && (await checkSession(system));
    if (this.#failed !== failed) return false; // something else is searched by now
    if (holds && isRefused) this.#failed = undefined;
    this.#repetition.follow();
    return holds;
  }

  #forget(): void {
    this.#failed = undefined;
    this.#player.end();
    this.#recordings.end();
  }

  #seek(time: Date, startsPlaying: boolean): void {
    if (!this.#searched || !isPlayerShown()) return;
    const { start, end } = this.#searched;
    const from = new Date(clamp(+time, +start, +end));
    if (!this.#playFrom(from, startsPlaying ? playing : standing)) return;
    if (time >= end) publish('updatePlayStateDisplay', _('At END'));
    this.#player.tellTime(from);
    publish('updateSearchFramesForTime', time);
  }

  /** Tells whether there is anything to play. */
  #playFrom(from: Date, wish: Wish): boolean {
    const searched = this.#searched;
    if (!searched || this.#inputs.sources.length === 0) return false;
    if (this.#player.isWaiting) this.#player.wait(from, wish);
    else if (this.#recordings.stage === 'known') {
      this.#failed = undefined;
      this.#player.open(searched.server, searched, from, wish);
      this.#layOut();
    } else this.#searchAgain({ from, wish });
    return true;
  }

  /** Moves to the other kind of search, with the one camera that the user has had there. */
  #changeKind(kind: SearchMode): void {
    if (kind === state.searched.kind) return;
    if (kind === searchMode.thumbnail) {
      this.#left = this.#player.time;
      this.#isWatching = false;
    }
    this.#player.end();
    this.#thumbnails.end();
    this.#inputs.changeMode(kind);
    if (!this.#searched) return;
    const { server, start, end } = this.#searched;
    const isBack = kind === searchMode.timeline && start < this.#left && this.#left <= end;
    this.#search(server, { start, end }, state.searchClock, isBack ? this.#left : start);
  }

  #findSubject(): Subject | undefined {
    const [camera] = this.#inputs.cameras;
    const hasThumbnails = state.searched.kind === searchMode.thumbnail && this.#recordings.stage !== 'failed';
    if (!this.#searched || !camera || !hasThumbnails) return undefined;
    const { start, end } = this.#searched;
    return { camera: camera.sourceCamera, start, end };
  }
}
