import type { Callback } from '../../../api-v2/request/call';
import type { Search } from '../../../api-v2/video/Search';
import { publish } from '../../core/bus';
import { _ } from '../../core/texts';
import { type PlayState, playState } from '../../core/types';
import { followRetrieval } from './followRetrieval';
import { isPlayerShown, listCameraPanels } from './panels';
import type { StepSize, Wish } from './wishes';

/** Milliseconds between two looks at a search that plays. */
const PERIOD = 500;
/** So many requests in a row may fail before a search counts as lost. */
const MOST_FAILURES = 3;
/** What the web service gives as the speed of a search that stands still. */
const STANDING_SPEEDS = [0, -1];

export type PlaybackConfig = {
  readonly search: Search;
  readonly wish: Wish;
  /** Tells the user how it plays. */
  readonly say: (text: string) => void;
  readonly onLost: () => void;
  /** Publishes where the search stands, as an instant. */
  readonly onTime: (instant: Date) => void;
  readonly playSound: (isPlaying: boolean) => void;
};

/** Plays one search. It is steered by one request at a time, and of several wishes the last one counts. */
export class Playback {
  readonly #config: PlaybackConfig;
  readonly #life = new AbortController();
  #wish: Wish;
  /** The wish that the web service has followed last. */
  #settled: number | undefined;
  /** Hundredths of the normal speed, as the web service has confirmed them. */
  #speed = 0;
  #isSteering = false;
  /** Tells answers from before the last request that has moved the search. */
  #moves = 0;
  #isLooking = false;
  #failures = 0;
  /** What is said of a search that stands. */
  #restingText = _('Paused');
  /** Whether the panels may show another frame than that at which the search stands. */
  #hasMoved = false;

  constructor(config: PlaybackConfig) {
    this.#config = config;
    this.#wish = config.wish;
    const { signal } = this.#life;
    const timer = setInterval(() => void this.#look(), PERIOD);
    signal.addEventListener('abort', () => clearInterval(timer));
    followRetrieval(config.search, signal, (isSuccess) => this.#count(isSuccess));
    void this.#steer();
  }

  /** Hundredths of the normal speed that the user wants, not yet rounded. */
  get wantedSpeed(): number {
    return this.#wish.speed;
  }

  play(speed: number): void {
    this.#wish = { speed };
    this.#config.playSound(speed !== 0);
    void this.#steer();
  }

  /** Moves by some frames. Of those steps that wait, one is kept, so that a held key ends when it is released. */
  step(size: StepSize): void {
    this.#wish = { speed: 0, step: size || this.#wish.step || '' };
    void this.#steer();
  }

  /** Has all panels fetch the frame at which the search stands. */
  refresh(): void {
    if (this.#wish.speed !== 0) return;
    this.#hasMoved = true;
    this.step('');
  }

  /** Keeps a search open that nobody plays. */
  keep(): void {
    if (this.#speed === 0) this.#config.search.getStatus(({ success }) => this.#count(success));
  }

  end(): void {
    this.#life.abort();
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
    const { search } = this.#config;
    const given = await this.#ask<number>((callback) => search.setSpeed(callback, Math.round(wanted)));
    if (this.#isOver) return;
    const isLatest = this.#wish.speed === wanted;
    if (given === undefined) {
      if (isLatest) this.#takeBack();
      return;
    }
    this.#settled = wanted;
    this.#speed = STANDING_SPEEDS.includes(given) ? 0 : given;
    this.#hasMoved ||= wanted !== 0;
    if (!isLatest) return;
    if (wanted !== 0 && this.#speed === 0) {
      this.#stopAtEdge(wanted);
      return;
    }
    if (wanted !== 0) {
      this.#restingText = _('Paused');
      this.#tellPlayState(playState.play);
    }
    this.#config.say(wanted === 0 ? this.#restingText : `${this.#speed / 100}x`);
    publish('searchSpeedChanged', this.#speed);
  }

  /** The search goes on as before, and the buttons must not say anything else. */
  #takeBack(): void {
    const speed = this.#settled ?? 0;
    this.#settled = speed;
    this.#wish = { speed };
    this.#tellPlayState(speed === 0 ? playState.pause : playState.play);
    publish('searchSpeedChanged', this.#speed);
  }

  async #makeStep(size: StepSize): Promise<void> {
    this.#wish = { speed: this.#wish.speed };
    const { search } = this.#config;
    const frame = await this.#ask<number>((callback) => search.step(callback, size));
    if (frame === undefined || this.#isOver || !size) return;
    this.#hasMoved = true;
    this.#restingText = _('Paused');
    if (this.#wish.speed === 0) this.#config.say(this.#restingText);
  }

  /** Where the search stands now, the panels show the frame of that time. */
  #rest(): void {
    if (this.#hasMoved) for (const { panel } of listCameraPanels()) publish('loadFramePanel', panel);
    this.#hasMoved = false;
    void this.#readTime();
  }

  /** @param direction below 0 when it was played backwards */
  #stopAtEdge(direction: number): void {
    this.#restingText = direction < 0 ? _('At START') : _('At END');
    this.#speed = 0;
    this.#wish = { speed: 0 };
    this.#config.playSound(false);
    this.#tellPlayState(playState.pause);
    this.#config.say(this.#restingText);
    void this.#steer(); // or a step back would let it play on from there
  }

  #tellPlayState(changed: PlayState): void {
    if (isPlayerShown()) publish('changePlayState', changed);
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
    const time = await this.#ask<Date>((callback) =>
      search.getTime((status, reported) => callback(status, reported)),
    );
    if (time && !this.#isOver && moves === this.#moves) onTime(time);
  }

  async #checkPlaying(): Promise<void> {
    const moves = this.#moves;
    const isPlaying = await this.#ask<boolean>((callback) => this.#config.search.playing(callback));
    const isCurrent = !this.#isOver && !this.#isSteering && moves === this.#moves;
    if (isPlaying === false && isCurrent) this.#stopAtEdge(this.#speed);
  }

  async #ask<Result>(operate: (callback: Callback<[Result]>) => void): Promise<Result | undefined> {
    const [success, result] = await new Promise<[boolean, Result?]>((resolve) =>
      operate((status, reported) => resolve([status.success, reported])),
    );
    this.#count(success);
    return success ? result : undefined;
  }

  #count(isSuccess: boolean): void {
    if (this.#isOver) return;
    this.#failures = isSuccess ? 0 : this.#failures + 1;
    if (this.#failures === MOST_FAILURES) this.#config.onLost();
  }
}
