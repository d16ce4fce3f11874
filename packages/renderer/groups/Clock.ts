import { toWholeTime } from '../timing/sourceTimes';
import { RECORDED } from '../tuning';

type Setting = { time: number; speed: number; end: number };

type Listeners = {
  /** Called a few times a second while the time runs. */
  onTick(): void;
  onEnd(): void;
};

/** The playback time of recorded video, in milliseconds since 1970. It runs up to its end; set beyond that, it stands. */
export class Clock {
  readonly #listeners: Listeners;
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
    return Math.min(time + (performance.now() - this.#setAt) * speed, Math.max(time, end));
  }

  get time(): number {
    return toWholeTime(this.exactTime);
  }

  get isAtEnd(): boolean {
    return this.exactTime >= this.#setting.end;
  }

  set(change: Partial<Setting>): void {
    this.#setting = { ...this.#setting, time: this.exactTime, ...change };
    this.#setAt = performance.now();
    if (this.#setting.speed === 0 || this.isAtEnd) this.#stopTicking();
    else this.#ticker ??= window.setInterval(() => this.#tick(), RECORDED.timeUpdateInterval);
  }

  #tick(): void {
    if (this.isAtEnd) {
      this.#stopTicking();
      this.#listeners.onEnd();
    }
    this.#listeners.onTick();
  }

  #stopTicking(): void {
    clearInterval(this.#ticker);
    this.#ticker = undefined;
  }
}
