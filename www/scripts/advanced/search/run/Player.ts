import type { Search } from '../../../api-v2/video/Search';
import { publish, subscribe } from '../../core/bus';
import { _ } from '../../core/texts';
import { mode, type PlayState, playState } from '../../core/types';
import { state } from '../../state/state';
import { untilFree } from '../heldSearches';
import { isWithin } from '../isWithin';
import type { RecordingSession } from '../RecordingSession';
import { listSelected } from '../selected';
import { findBeyond } from './findBeyond';
import { openSearch } from './openSearch';
import { Playback } from './Playback';
import type { PlayText } from './PlayText';
import { isPlayerShown, listCameraPanels } from './panels';
import type { Range } from './ranges';
import type { SearchViews } from './SearchViews';
import { tellSpeed } from './tellSpeed';
import { directionOf, faster, NORMAL_SPEED, playing, slower, standing, type Wish } from './wishes';

/** A search on the web service, and the part of what was searched that it plays. */
type Open = {
  readonly search: Search;
  readonly session: RecordingSession<Search>;
  readonly range: Range;
};

type Opening = {
  wish: Wish;
  readonly range: Range;
  /** In which the user comes from an edge, as `directionOf` tells it; 0 where they begin. */
  readonly direction: number;
  /** The search from whose edge the user goes on. They see it until then. */
  readonly before?: Open;
};

/** `empty`: there is nothing to play. */
type Stage =
  | { readonly is: 'none' | 'empty' }
  | (Opening & { readonly is: 'opening'; readonly session: RecordingSession<Search> })
  | (Open & { readonly is: 'open'; readonly playback: Playback });

/** How far the user has gone since a search was opened: nowhere, to another frame, or forward until nothing more came. */
type Course = 'none' | 'moved' | 'over';

type PlayerConfig = {
  readonly views: SearchViews;
  readonly text: PlayText;
  /** Gives what comes in place of the present search once it is answered, and is to do then what the user wishes until then. */
  readonly getAwaited: () => { wish: Wish; readonly isRepeated: boolean } | undefined;
  /** The user wants to play while there is nothing open. Tells whether that changes now. */
  readonly onWish: (wish: Wish) => boolean;
  /** Nothing could be opened, for the reason that is given, or the web service doesn't know it any more. */
  readonly onFailure: (wish: Wish, errorText?: string) => void;
};

/**
 * Has the web service play what was searched, and steers that as the user wishes, also before it is there.
 *
 * A search on the web service begins with its first frame, and gets the others from the recorder one by one. So it is opened from
 * the time on at which the user wants to begin. Where they go on beyond its edge, another one takes its place.
 */
export class Player {
  readonly #config: PlayerConfig;
  #stage: Stage = { is: 'none' };
  /** Where the user was told last that it stands. */
  #time = new Date();
  #course: Course = 'none';
  /** Where the user has gone last, by a search or within one, before they have played on. */
  #begin: Date | undefined;
  /** Whether the user looks at other times than that of the open search, and so begins another one soon. */
  #isLeft = false;
  /** What the user wants once they are back in this tab. */
  #interrupted: Wish | undefined;

  constructor(config: PlayerConfig) {
    this.#config = config;
    subscribe('playStateChange', (changed) => this.#followPlayState(changed));
    subscribe('changeSearchSpeed', (speed) => this.#want({ speed }));
    subscribe('speedUpSearch', (direction) => this.#changeSpeed(faster, direction));
    subscribe('slowDownSearch', (direction) => this.#changeSpeed(slower, direction));
    subscribe('stepSearch', (step) => this.#want({ speed: 0, step }));
    subscribe('updateSearchFramesForTime', () => {
      this.#isLeft = true;
    });
    document.addEventListener('visibilitychange', () => this.#followPage());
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
    this.#time = from;
    this.#course = directionOf(wish) === 0 ? 'none' : 'moved';
    // A moment that this search lacks waits for one that has it, as where somebody shifts the span there and back.
    if (this.#course === 'moved' || +from !== +searched.start || isWithin(state.moment, searched))
      state.moment = from;
    this.#begin = state.moment;
    this.#open({ wish, range: { start: from, end: searched.end }, direction: 0 });
  }

  /** Has the user mean what they see, unless they have found a moment in this search before. */
  hold(): void {
    const { searched } = state;
    if ('session' in this.#stage && searched && !isWithin(state.moment, searched)) state.moment = this.#time;
  }

  /** Where a search of other cameras begins. Whoever has watched one to its end would find no more there, and so goes back. */
  get momentForOthers(): Date | undefined {
    return this.#course === 'over' ? this.#begin : state.moment;
  }

  /** Ends what is open or on its way. */
  end(): void {
    const ended = this.#stage;
    this.#stage = { is: 'none' }; // before anybody hears of it: what follows is no wish of the user
    if ('session' in ended) this.#tell(_('No Search'));
    if (ended.is === 'opening') void ended.session.end();
    if (ended.is === 'open') ended.playback.end();
    const open = ended.is === 'open' ? ended : undefined;
    const shown = ended.is === 'opening' ? ended.before : open;
    if (!shown) return;
    this.tellWish();
    this.#release(shown);
    publish('searchDestroyed');
  }

  /** Has the search that is open stand still. */
  rest(): void {
    if ('session' in this.#stage) this.#follow(standing);
  }

  /** Has the panels show where the search stands, after their cameras have changed. */
  refresh(): void {
    if (isPlayerShown() && this.#stage.is === 'open') this.#stage.playback.refresh();
  }

  keep(): void {
    if (this.#stage.is === 'open') this.#stage.playback.keep();
  }

  tellTime(reported: Date): void {
    const { searched } = state;
    if (!searched || !isPlayerShown()) return;
    const first = 'range' in this.#stage ? this.#stage.range.start : reported;
    const time = reported < first ? first : reported;
    this.#time = time;
    if (this.#course !== 'none') state.moment = time; // until then, it may be that of the first frame after the moment
    publish('searchTimeUpdated', new Date(time), searched.clock.isOfRecorder, searched.server.gmtOffset);
    for (const { panel, camera } of listCameraPanels()) {
      if (camera.server.osd) publish('setSearchOsd', panel, new Date(time));
    }
  }

  /** Has the buttons show what the user wants, whether it is there already or not. */
  tellWish(): void {
    tellSpeed(this.#wantedSpeed);
  }

  /** Sound has one speed, and so it is heard only while the pictures really have the same. */
  followSound(): void {
    if (state.modes.main !== mode.search) return;
    const stage = this.#stage;
    const audioInputs = stage.is === 'open' && stage.playback.isAsFastAsSound ? stage.search.audioInputs : [];
    const heard = audioInputs.find((input) => listSelected().includes(input));
    if (!heard) publish('detachAudioInput');
    else if (heard !== state.audioInput) publish('attachAudioInput', heard);
  }

  /** What the user wants of the search or, while there is none, of the next one. */
  get wish(): Wish {
    const stage = this.#stage;
    if (stage.is === 'open') return stage.playback.wish;
    return (stage.is === 'opening' ? stage : this.#config.getAwaited())?.wish ?? standing;
  }

  get #wantedSpeed(): number {
    return this.wish.speed;
  }

  /** Has the user read how it plays, and hear it. */
  #tell(text: string): void {
    this.#config.text.say(text);
    this.followSound();
  }

  #open(opening: Opening): void {
    const { searched } = state;
    if (!searched) return;
    const session = openSearch({
      searched,
      range: opening.range,
      direction: opening.direction,
      isWanted: () => this.#stage === stage,
      onOpened: (opened) => {
        if (opened.is === 'failed') this.#config.onFailure(this.wish, opened.errorText);
        else if (opened.is === 'empty') this.#skip(stage);
        else this.#takeOver({ search: opened.search, session, range: stage.range }, stage, opened.time);
      },
    });
    const stage = { ...opening, is: 'opening', session } as const;
    this.#stage = stage;
    this.#tell(_('Loading…'));
  }

  /** Nothing can be played of a part, and so the user goes on beyond that. */
  #skip({ range, wish, before }: Opening): void {
    const known = before ? join(range, before.range) : range;
    if (this.#goBeyond(known, wish, before)) return;
    if (before) {
      this.#play({ ...before, range: known }, wish);
      return;
    }
    this.#stage = { is: 'empty' };
    if (directionOf(wish) < 0) this.#config.text.say(_('At START'));
    else this.#config.text.say(range.start < range.end ? _('No Search') : _('At END'));
    this.tellWish();
    // Nothing can be played from there on, and yet there may be a last frame to look at.
    if (isPlayerShown()) publish('updateSearchFramesForTime', new Date(this.#time));
  }

  /** Opens what lies beyond the edge of a part. Tells whether there is anything. */
  #goBeyond({ start, end }: Range, wish: Wish, before?: Open): boolean {
    const direction = directionOf(wish);
    const range = state.searched && findBeyond(state.searched, direction < 0 ? start : end, wish);
    if (range) this.#open({ wish, range, direction, before });
    return range !== undefined;
  }

  /** @param time where it stands, if the user comes from another search */
  #takeOver(open: Open, { wish: wanted, before }: Opening, time?: Date): void {
    // Where that is another frame than the last one that they saw, it is what a step was to lead to.
    const isStepDone = wanted.step && time && +time !== +this.#time;
    const wish = isStepDone ? standing : wanted;
    if (before) this.#release(before);
    this.#isLeft = false;
    const playback = this.#play(open, wish);
    publish('searchCreated', open.search);
    if (before) playback.refresh();
    tellSpeed(wish.speed);
  }

  /** Ends a search once nobody needs it any more. */
  #release({ search, session }: Open): void {
    void Promise.all([this.#config.views.learn(), untilFree(search)]).then(() => session.end());
  }

  #play(open: Open, wish: Wish): Playback {
    const playback: Playback = new Playback({
      search: open.search,
      wish,
      say: (text) => this.#tell(text),
      onLost: () => this.#config.onFailure(this.wish),
      onTime: (time) => this.#isLeft || this.tellTime(time),
      onEdge: (refused) => {
        const goesOn = this.#goBeyond(open.range, refused, open);
        if (goesOn) playback.end();
        else if (refused.speed > 0) this.#course = 'over';
        return goesOn;
      },
    });
    this.#stage = { ...open, is: 'open', playback };
    return playback;
  }

  /** Nobody sees what a search passes in a hidden tab, though they may listen to it. */
  #followPage(): void {
    const { wish } = this;
    const interrupted = this.#interrupted;
    this.#interrupted = undefined;
    if (!isPlayerShown()) return;
    if (!document.hidden) {
      if (interrupted && wish.speed === 0) this.#follow(interrupted);
    } else if (wish.speed !== 0 && !state.audioInput) {
      this.#follow(standing);
      this.#interrupted = wish;
    }
  }

  #followPlayState(changed: PlayState): void {
    if ((changed === playState.play) !== (this.#wantedSpeed !== 0)) {
      this.#want(changed === playState.play ? playing : standing);
    }
  }

  #changeSpeed(change: (speed: number) => number, direction = Math.sign(this.#wantedSpeed)): void {
    const speed = this.#wantedSpeed;
    this.#want({ speed: Math.sign(speed) === direction ? change(speed) : direction * NORMAL_SPEED });
  }

  /** A script of a host page may give a speed that is none. No search could ever settle at it. */
  #want(wish: Wish): void {
    if (isPlayerShown() && Number.isFinite(wish.speed)) this.#follow(wish);
  }

  /** Whoever goes on from an edge, and then wants to go elsewhere, is still there. */
  #changeWish(opening: Stage & { is: 'opening' }, wish: Wish): void {
    const { before, session } = opening;
    if (!before || directionOf(wish) === directionOf(opening.wish)) {
      opening.wish = wish;
      return;
    }
    void session.end();
    this.#play(before, wish).refresh();
  }

  /** Does what the user wants, or remembers it until there is a search. */
  #follow(wish: Wish): void {
    const stage = this.#stage;
    const awaited = this.#config.getAwaited();
    // A search that was lost makes no step any more, and so the one that repeats it does.
    if (awaited) awaited.wish = awaited.isRepeated ? wish : { speed: wish.speed };
    if (directionOf(wish) !== 0) {
      this.#isLeft = false;
      this.#course = 'moved';
      this.hold();
    }
    if (stage.is === 'open') stage.playback.follow(wish);
    else if (stage.is === 'opening') this.#changeWish(stage, wish);
    else if (directionOf(wish) !== 0 && !this.#config.onWish(wish)) {
      queueMicrotask(() => this.tellWish()); // when everybody has heard that it was to play
      return;
    }
    tellSpeed(wish.speed);
    this.followSound();
  }
}

const join = (one: Range, other: Range): Range => ({
  start: new Date(Math.min(+one.start, +other.start)),
  end: new Date(Math.max(+one.end, +other.end)),
});
