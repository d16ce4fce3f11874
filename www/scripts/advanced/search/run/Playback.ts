import { delay } from 'es-toolkit';
import type { Callback } from '../../../api-v2/request/call';
import { isRetrieving } from '../../../api-v2/video/isRetrieving';
import type { Search } from '../../../api-v2/video/Search';
import type { SearchStatus } from '../../../api-v2/video/searchRecords';
import { publish } from '../../core/bus';
import { numberText } from '../../core/numberText';
import { _ } from '../../core/texts';
import { state } from '../../state/state';
import { askSearch } from '../askSearch';
import { followRetrieval } from './followRetrieval';
import { listCameraPanels } from './panels';
import { tellSpeed } from './tellSpeed';
import { directionOf, NORMAL_SPEED, type StepSize, standing, type Wish } from './wishes';

/** Milliseconds between two looks at a search that plays. */
const PERIOD = 500;
/** So many requests in a row may fail before a search counts as lost. */
const MOST_FAILURES = 3;
/** So often a speed is asked for that a search refuses, though it answers all else. */
const MOST_ATTEMPTS = 4;
/** Milliseconds after which a search that plays at normal speed, and stays at the same time, waits for its frames. */
const LONGEST_STAY = 1500;
/** What the web service gives as the speed of a search that stands still. */
const STANDING_SPEEDS = [0, -1];

export type PlaybackConfig = {
  readonly search: Search;
  readonly wish: Wish;
  /** Tells the user how it plays, each time that this changes. */
  readonly say: (text: string) => void;
  readonly onLost: () => void;
  /** Publishes where the search stands, as an instant. */
  readonly onTime: (instant: Date) => void;
  /** It can't follow the wish any further. Tells whether another one does so in its place. */
  readonly onEdge: (wish: Wish) => boolean;
};

/** Plays one search. It is steered by one request at a time, and of several wishes the last one counts. */
export class Playback {
  readonly #config: PlaybackConfig;
  readonly #life = new AbortController();
  #wish: Wish;
  /** The last step, until the web service has confirmed it or the user wants something else. */
  #openStep: StepSize = '';
  /** The wish that the web service has followed last. */
  #settled: number | undefined;
  /** Hundredths of the normal speed, as the web service has confirmed them. */
  #speed = 0;
  /** The number of the frame at which it stands, as far as it is known. */
  #frame: number | undefined;
  #isSteering = false;
  /** Tells answers from before the last request that has moved the search. */
  #moves = 0;
  #isLooking = false;
  #failures = 0;
  /** Where it was seen last while it plays, and since when. */
  #place: { readonly time: number; readonly since: number } | undefined;
  /** Whether the next frames have yet to come from the recorder. */
  #isWaiting = false;
  /** What is said of a search that stands. */
  #restingText = _('Paused');
  /** Whether the panels may show another frame than that at which the search stands. */
  #hasMoved = false;

  constructor(config: PlaybackConfig) {
    this.#config = config;
    // The empty step takes a new search to its first frame.
    this.#wish = config.wish.speed === 0 ? { step: '', ...config.wish } : config.wish;
    const { signal } = this.#life;
    const timer = setInterval(() => void this.#look(), PERIOD);
    signal.addEventListener('abort', () => clearInterval(timer));
    followRetrieval(config.search, signal, (isSuccess, status) => {
      this.#count(isSuccess);
      if (status) this.#followFrames(status);
    });
    void this.#steer();
  }

  /** What the user wants and hasn't got yet. The speed isn't rounded. */
  get wish(): Wish {
    const { speed, step } = this.#wish;
    const open = step || this.#openStep;
    return open ? { speed, step: open } : { speed };
  }

  /** Whether its pictures really move at the one speed that sound has, and the user wants nothing else. */
  get isAsFastAsSound(): boolean {
    return !this.#isWaiting && this.#speed === NORMAL_SPEED && this.#wish.speed === NORMAL_SPEED;
  }

  /** Of the steps that wait, the last one counts, so that a held key ends when it is released. */
  follow(wish: Wish): void {
    this.#wish = wish;
    this.#openStep = '';
    this.#isWaiting = false;
    void this.#steer();
  }

  /** Has all panels fetch the frame at which the search stands. */
  refresh(): void {
    if (this.#wish.speed !== 0) return;
    this.#hasMoved = true;
    this.#wish = { step: '', ...this.#wish };
    void this.#steer();
  }

  /** Until the first frames are there, the panels ask in vain, and so they ask again. */
  #followFrames(status: SearchStatus): void {
    const wasAwaited = state.awaitsFrames;
    state.awaitsFrames = isRetrieving(status) && status.frames === 0;
    if (wasAwaited || state.awaitsFrames) this.refresh();
  }

  /** Keeps a search open that nobody plays. */
  keep(): void {
    if (this.#speed === 0) this.#config.search.getStatus(({ success }) => this.#count(success));
  }

  end(): void {
    this.#life.abort();
    state.awaitsFrames = false;
  }

  get #isOver(): boolean {
    return this.#life.signal.aborted;
  }

  async #steer(): Promise<void> {
    if (this.#isSteering) return;
    this.#isSteering = true;
    await undefined; // one click can bring several wishes
    while (!this.#isOver && this.#hasWish) {
      this.#moves += 1;
      const { speed, step = '' } = this.#wish;
      if (speed !== this.#settled) await this.#changeSpeed(speed);
      else await this.#makeStep(step);
      this.#moves += 1;
    }
    this.#isSteering = false;
    if (!this.#isOver && this.#speed === 0) this.#rest();
  }

  get #hasWish(): boolean {
    return this.#wish.speed !== this.#settled || this.#wish.step !== undefined;
  }

  async #changeSpeed(wanted: number): Promise<void> {
    const given = await this.#askForSpeed(wanted);
    if (this.#isOver) return;
    const isLatest = this.#wish.speed === wanted;
    if (given === undefined) {
      if (isLatest) this.#takeBack();
      return;
    }
    this.#settled = wanted;
    this.#place = undefined;
    if (wanted !== 0) this.#frame = undefined;
    this.#speed = STANDING_SPEEDS.includes(given) ? 0 : given;
    this.#hasMoved ||= wanted !== 0;
    if (!isLatest) return;
    if (wanted !== 0 && this.#speed === 0) {
      if (await this.#awaitFrames(this.#wish)) this.#settled = undefined;
      else if (this.#wish.speed === wanted) this.#stopAtEdge(this.#wish);
      return;
    }
    if (wanted !== 0) this.#restingText = _('Paused');
    this.#tellSpeed();
  }

  /** Asks for what the user wants until it is given. Where the search itself is lost, the next one gets the wish. */
  async #askForSpeed(wanted: number): Promise<number | undefined> {
    const { search } = this.#config;
    const isWanted = () => !this.#isOver && this.#wish.speed === wanted;
    for (let attempt = 1; attempt <= MOST_ATTEMPTS && isWanted(); attempt++) {
      const given = await this.#ask<number>((callback) => search.setSpeed(callback, Math.round(wanted)));
      if (given !== undefined) return given;
      await delay(PERIOD);
    }
    return undefined;
  }

  #tellSpeed(): void {
    const text = this.#speed === 0 ? this.#restingText : `${numberText(this.#speed / 100)}x`;
    this.#config.say(this.#isWaiting ? _('Loading…') : text);
    tellSpeed(this.#speed);
  }

  /**
   * The search leads no further. Where its recorder has yet to send the next frames, that is no edge: then this gives true, after
   * a pause, and it is to be tried again.
   */
  async #awaitFrames(wish: Wish): Promise<boolean> {
    if (directionOf(wish) <= 0) return false;
    const direction = directionOf(this.#wish);
    const status = await this.#ask<SearchStatus>((callback) => this.#config.search.getStatus(callback));
    if (!status || !isRetrieving(status) || this.#isOver) return false;
    if (directionOf(this.#wish) < direction) return true; // the user doesn't wait for them any more
    this.#isWaiting = true;
    this.#config.say(_('Loading…'));
    await delay(PERIOD);
    return true;
  }

  /** The search goes on as before, and the buttons must not say anything else. */
  #takeBack(): void {
    const speed = this.#settled ?? 0;
    this.#settled = speed;
    this.#wish = { speed };
    this.#tellSpeed();
  }

  async #makeStep(size: StepSize): Promise<void> {
    this.#wish = standing;
    this.#openStep = size || this.#openStep;
    const before = size ? (this.#frame ?? (await this.#stepBy(''))) : undefined;
    const frame = await this.#stepBy(size);
    if (frame === undefined || this.#isOver || !size) return;
    this.#openStep = '';
    const step = { speed: 0, step: size };
    const direction = directionOf(step);
    // Beyond the edge there is nowhere to go, and from a gap there a step back leads to the first frame after it.
    if (before !== undefined && (frame - before) * direction <= 0) {
      const isToCome = await this.#awaitFrames(step);
      const latest = this.#hasWish ? this.#wish : step; // whoever holds the key has the next step waiting already
      if (isToCome) this.#wish = latest;
      else if (directionOf(latest) === direction) this.#stopAtEdge(latest);
      return;
    }
    this.#hasMoved = true;
    this.#isWaiting = false;
    this.#restingText = _('Paused');
    if (this.#wish.speed === 0) this.#config.say(this.#restingText);
  }

  async #stepBy(size: StepSize): Promise<number | undefined> {
    this.#frame = await this.#ask<number>((callback) => this.#config.search.step(callback, size));
    return this.#frame;
  }

  /** Where the search stands now, the panels show the frame of that time. */
  #rest(): void {
    if (this.#hasMoved) for (const { panel } of listCameraPanels()) publish('loadFramePanel', panel);
    this.#hasMoved = false;
    void this.#readTime();
  }

  /** @param wish what leads no further */
  #stopAtEdge(wish: Wish): void {
    if (this.#isOver || this.#config.onEdge(wish)) return;
    this.#isWaiting = false;
    this.#restingText = directionOf(wish) < 0 ? _('At START') : _('At END');
    this.#speed = 0;
    this.#wish = standing;
    this.#config.say(this.#restingText);
    tellSpeed(0);
    void this.#steer(); // or a step back would let it play on from there
  }

  /** Looks where the search is and whether it still plays; after a failure, whether it is still there. */
  async #look(): Promise<void> {
    if (this.#isLooking || (this.#speed === 0 && this.#failures === 0)) return;
    this.#isLooking = true;
    await Promise.all([this.#readTime(), this.#speed !== 0 && this.#checkPlaying()]);
    this.#isLooking = false;
  }

  async #readTime(): Promise<void> {
    const { search, onTime } = this.#config;
    const moves = this.#moves;
    const time = await this.#ask<Date>((callback) => search.getTime(callback));
    if (!time || this.#isOver || moves !== this.#moves) return;
    if (this.#speed > 0) this.#notePlace(+time);
    onTime(time);
  }

  /** Some web services let a search play on, and yet stand, where its next frames have yet to come. */
  #notePlace(time: number): void {
    const now = performance.now();
    const hasMoved = this.#place !== undefined && this.#place.time !== time;
    if (!this.#place || hasMoved) this.#place = { time, since: now };
    const stay = (now - this.#place.since) * Math.min(1, this.#speed / NORMAL_SPEED);
    const isWaiting = !hasMoved && (this.#isWaiting || stay > LONGEST_STAY);
    if (isWaiting === this.#isWaiting) return;
    this.#isWaiting = isWaiting;
    this.#tellSpeed();
  }

  async #checkPlaying(): Promise<void> {
    const moves = this.#moves;
    const isPlaying = await this.#ask<boolean>((callback) => this.#config.search.playing(callback));
    const isCurrent = !this.#isOver && !this.#isSteering && moves === this.#moves;
    if (isPlaying !== false || !isCurrent) return;
    const isToCome = await this.#awaitFrames(this.#wish);
    if (moves !== this.#moves || this.#isSteering) return; // the user has gone on
    if (!isToCome) {
      this.#stopAtEdge(this.#wish);
      return;
    }
    this.#settled = undefined;
    void this.#steer();
  }

  async #ask<Result>(operate: (callback: Callback<[Result]>) => void): Promise<Result | undefined> {
    const result = await askSearch(operate);
    this.#count(result !== undefined);
    return result;
  }

  #count(isSuccess: boolean): void {
    if (this.#isOver) return;
    this.#failures = isSuccess ? 0 : this.#failures + 1;
    if (this.#failures === MOST_FAILURES) this.#config.onLost();
  }
}
