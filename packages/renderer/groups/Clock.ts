import { toWholeTime } from '../timing/sourceTimes';
import { RECORDED } from '../tuning';

type Setting = { time: number; speed: number; end: number };

type Listeners = {
  /** Called a few times a second while the time runs. */
  onTick(): void;
  onEnd(): void;
};

/** The playback time of recorded video, for what has to keep step with it, as sound has. */
export type PlaybackClock = {
  /** In milliseconds since 1970. */
  readonly time: number;
  /** 0 while it stands, also where it waits for a picture. */
  readonly speed: number;
  /** Calls back at once when it is set to another time or speed, until the returned function is called. */
  listen(onChange: () => void): () => void;
};

/**
 * The playback time of recorded video, in milliseconds since 1970. It runs up to its end; set beyond that, it stands. It
 * also stands while the computer sleeps: nothing is played then.
 */
export class Clock implements PlaybackClock {
  readonly #listeners: Listeners;
  readonly #followers = new Set<() => void>();
  #setting: Setting;
  #setAt = 0;
  #ticker: number | undefined;

  constructor(time: number, listeners: Listeners) {
    this.#setting = { time, speed: 0, end: Number.POSITIVE_INFINITY };
    this.#listeners = listeners;
  }

  /** With its fraction, so that steps add up to whole frames. */
  get exactTime(): number {
    const { time, speed, end } = this.#setting;
    const elapsed = performance.now() - this.#setAt;
    const played = elapsed > RECORDED.longestStandstill ? 0 : elapsed * speed;
    return Math.min(time + played, Math.max(time, end));
  }

  get time(): number {
    return toWholeTime(this.exactTime);
  }

  get speed(): number {
    return this.isAtEnd ? 0 : this.#setting.speed;
  }

  get isAtEnd(): boolean {
    return this.exactTime >= this.#setting.end;
  }

  set(change: Partial<Setting>): void {
    this.#keep(change);
    if (this.#setting.speed === 0 || this.isAtEnd) this.#stopTicking();
    else this.#ticker ??= window.setInterval(() => this.#tick(), RECORDED.timeUpdateInterval);
    this.#tellFollowers();
  }

  listen(onChange: () => void): () => void {
    this.#followers.add(onChange);
    return () => this.#followers.delete(onChange);
  }

  #keep(change: Partial<Setting> = {}): void {
    this.#setting = { ...this.#setting, time: this.exactTime, ...change };
    this.#setAt = performance.now();
  }

  #tick(): void {
    this.#keep();
    if (this.isAtEnd) {
      this.#stopTicking();
      this.#tellFollowers();
      this.#listeners.onEnd();
    }
    this.#listeners.onTick();
  }

  #tellFollowers(): void {
    for (const follower of this.#followers) follower();
  }

  #stopTicking(): void {
    clearInterval(this.#ticker);
    this.#ticker = undefined;
  }
}
