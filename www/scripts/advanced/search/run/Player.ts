import type { ResponseStatus } from '../../../api-v2/ResponseStatus';
import { getSearch } from '../../../api-v2/search/getSearch';
import type { Search } from '../../../api-v2/video/Search';
import { publish, subscribe } from '../../core/bus';
import { _ } from '../../core/texts';
import { type PlayState, playState } from '../../core/types';
import { isView } from '../../items/isView';
import { getSearchClock } from '../../state/searched';
import { state } from '../../state/state';
import { untilFree } from '../heldSearches';
import { RecordingSession } from '../RecordingSession';
import { listSelected } from '../selected';
import { Playback } from './Playback';
import type { PlayText } from './PlayText';
import { isPlayerShown, listCameraPanels } from './panels';
import type { SearchViews } from './SearchViews';
import { faster, NORMAL_SPEED, type StepSize, slower, standing, type Wish } from './wishes';

/** `empty`: there is nothing to play. */
type Stage =
  | { readonly is: 'none' | 'empty' }
  | { readonly is: 'creating'; wish: Wish; readonly session: RecordingSession<Search> }
  | {
      readonly is: 'open';
      readonly search: Search;
      readonly playback: Playback;
      readonly session: RecordingSession<Search>;
    };

type PlayerConfig = {
  readonly views: SearchViews;
  readonly text: PlayText;
  /** Gives what comes in place of the present search once it is answered, and is to do then what the user wishes until then. */
  readonly getAwaited: () => { wish: Wish } | undefined;
  /** The user wants to play while there is nothing open. Tells whether that changes now. */
  readonly onWish: (wish: Wish) => boolean;
  /** Nothing could be opened, for the reason that is given, or the web service doesn't know it any more. */
  readonly onFailure: (wish: Wish, errorText?: string) => void;
};

/** Has the web service play the search that is in effect, and steers that as the user wishes, also before it is there. */
export class Player {
  readonly #config: PlayerConfig;
  #stage: Stage = { is: 'none' };
  /** Where it has begun to play. */
  #from = new Date();
  /** Where the user was told last that it stands. */
  #time = new Date();
  /** Whether the user looks at other times than that of the open search, and so begins another one soon. */
  #isLeft = false;
  /** Whether the user has just pressed a button that starts a search, and so means no change of its speed. */
  #isStarting = false;

  constructor(config: PlayerConfig) {
    this.#config = config;
    subscribe('playStateChange', (changed) => isPlayerShown() && this.#followPlayState(changed));
    subscribe('changeSearchSpeed', (speed) => this.#play(speed));
    subscribe('speedUpSearch', () => this.#changeSpeed(faster));
    subscribe('slowDownSearch', () => this.#changeSpeed(slower));
    subscribe('stepSearch', (size) => this.#step(size));
    subscribe('updateSearchFramesForTime', () => {
      this.#isLeft = true;
    });
    subscribe('panelPtzActionPerformed', (panel) => {
      const isResting = this.#stage.is === 'open' && this.#wantedSpeed === 0;
      if (isResting && isPlayerShown()) publish('loadFramePanel', panel);
    });
  }

  get time(): Date {
    return this.#time;
  }

  /** Opens the search from a time on, in place of what is open. */
  open(from: Date, wish: Wish): void {
    this.end();
    const { searched } = state;
    if (!searched) return;
    const { server, cameras, audioInputs, end, clock } = searched;
    this.#from = from;
    this.#time = from;
    const [first, last] = [clock.instantOf(from), clock.instantOf(end)];
    const session = new RecordingSession<Search>(
      server,
      [...cameras, ...audioInputs],
      (callback, inputs) => getSearch(callback, inputs, first, last, true),
      (status, search) => this.#onAnswer(session, status, search),
    );
    this.#stage = { is: 'creating', wish, session };
    this.#config.text.say(_('Loading…'));
  }

  /** Ends what is open or on its way. */
  end(): void {
    const ended = this.#stage;
    this.#stage = { is: 'none' }; // before anybody hears of it: the pause that follows is no wish of the user
    const mayEnd = this.#config.views.end();
    if ('session' in ended) this.#config.text.say(_('No Search'));
    if (ended.is === 'creating') void ended.session.end();
    if (ended.is !== 'open') return;
    ended.playback.end();
    if (isPlayerShown()) {
      this.playSound(false);
      for (const { panel, camera } of listCameraPanels()) {
        if (isView(camera)) publish('destroyPanelDigitalPtz', panel);
      }
      publish('changePlayState', playState.pause);
    }
    void Promise.all([mayEnd, untilFree(ended.search)]).then(() => ended.session.end());
    publish('searchSpeedChanged', 0);
    publish('searchDestroyed');
  }

  /** Pauses while nobody looks. */
  rest(): void {
    if ('session' in this.#stage) this.#play(0);
  }

  /** Has the panels show where the search stands, after their cameras have changed. */
  refresh(): void {
    if (!isPlayerShown() || this.#stage.is !== 'open') return;
    this.#stage.playback.refresh();
    this.#renewViews();
  }

  keep(): void {
    if (this.#stage.is === 'open') this.#stage.playback.keep();
  }

  tellTime(reported: Date): void {
    if (!isPlayerShown()) return;
    const time = reported < this.#from ? this.#from : reported;
    this.#time = time;
    const { isServerTime, offset } = getSearchClock();
    publish('searchTimeUpdated', new Date(time), isServerTime, offset);
    for (const { panel, camera } of listCameraPanels()) {
      if (camera.server.osd) publish('setSearchOsd', panel, new Date(time));
    }
  }

  tellPause(): void {
    if (isPlayerShown()) publish('changePlayState', playState.pause);
  }

  playSound(isPlaying = this.#wantedSpeed !== 0): void {
    if (!isPlayerShown()) return;
    const { audioInputs = [] } = this.#stage.is === 'open' ? this.#stage.search : {};
    const heard = audioInputs.find((input) => listSelected().includes(input));
    if (isPlaying && heard) publish('attachAudioInput', heard);
    else publish('detachAudioInput');
  }

  /** What a search that begins in place of the present one is to do. */
  get wish(): Wish {
    return this.#wantedSpeed === 0 ? this.#wish : { speed: this.#wantedSpeed };
  }

  get #wish(): Wish {
    return 'wish' in this.#stage ? this.#stage.wish : standing;
  }

  get #wantedSpeed(): number {
    const { is } = this.#stage;
    if (this.#stage.is === 'open') return this.#stage.playback.wantedSpeed;
    return (is === 'creating' ? this.#wish : this.#config.getAwaited()?.wish)?.speed ?? 0;
  }

  #onAnswer(
    session: RecordingSession<Search>,
    { success, errorText }: ResponseStatus,
    search: Search | undefined,
  ): void {
    const wish = this.#wish;
    if (!success) {
      this.#stage = { is: 'none' };
      this.tellPause();
      this.#config.onFailure(wish, errorText);
    } else if (!search || (search.frames <= 0 && !search.frameInfo?.audio)) {
      this.#stage = { is: 'empty' };
      void session.end();
      this.#config.text.say(+this.#from < Number(state.searched?.end) ? _('No Search') : _('At END'));
      this.tellPause();
      // Nothing can be played from there on, and yet there may be a last frame to look at.
      if (isPlayerShown()) publish('updateSearchFramesForTime', new Date(this.#time));
    } else {
      this.#start(search, session, wish);
      this.#renewViews();
    }
  }

  #renewViews(): void {
    const started = this.#stage;
    void this.#config.views.renew(() => this.#stage === started);
  }

  #start(search: Search, session: RecordingSession<Search>, wish: Wish): void {
    const playback = new Playback({
      search,
      wish,
      say: this.#config.text.say,
      onLost: () => this.#config.onFailure(this.wish),
      onTime: (instant) => this.#isLeft || this.tellTime(getSearchClock().timeOf(instant)),
      playSound: (isPlaying) => this.playSound(isPlaying),
    });
    this.#isLeft = false;
    this.#stage = { is: 'open', search, playback, session };
    publish('searchCreated', search);
    if (wish.speed === 0) this.tellPause();
    else if (isPlayerShown()) {
      this.playSound(true);
      publish('changePlayState', playState.play);
    }
  }

  #followPlayState(changed: PlayState): void {
    if (changed === playState.pause) {
      if (this.#wantedSpeed !== 0) this.#play(0);
      return;
    }
    this.#isStarting = true;
    queueMicrotask(() => {
      this.#isStarting = false;
    });
    if (this.#wantedSpeed === 0) this.#play(NORMAL_SPEED);
  }

  #play(speed: number): void {
    const stage = this.#stage;
    const wish = speed === 0 ? standing : { speed };
    const awaited = this.#config.getAwaited();
    if (awaited) awaited.wish = wish;
    if (speed !== 0) this.#isLeft = false;
    if (stage.is === 'open') stage.playback.play(speed);
    else if (stage.is === 'creating') stage.wish = wish;
    else if (speed !== 0 && !this.#config.onWish(wish)) {
      queueMicrotask(() => this.tellPause()); // when everybody has heard that it was to play
    }
  }

  #changeSpeed(change: (speed: number) => number): void {
    const speed = this.#wantedSpeed;
    if (speed !== 0 && !this.#isStarting) this.#play(change(speed));
  }

  #step(size: StepSize): void {
    const stage = this.#stage;
    if (stage.is === 'empty') publish('changePlayState', playState.play);
    if (!('session' in stage)) return;
    this.#isLeft = false;
    if (this.#wantedSpeed !== 0) publish('changePlayState', playState.pause);
    if (stage.is === 'open') stage.playback.step(size);
    else stage.wish = { speed: 0, step: size };
  }
}
