import { toWholeTime } from '../../timing/sourceTimes';
import { RECORDED } from '../../tuning';

/**
 * Decides which recorded frame is asked for next. When answers are slow it leaves frames out, evenly, instead of
 * falling behind. All players ask for the same times, so that they change their pictures together.
 */
export class RequestPace {
  readonly #interval: number;
  readonly #speed: number;
  #last: number | undefined;
  /** How long an answer has taken lately, in milliseconds. */
  #delay: number | undefined;

  constructor(frameInterval: number, speed: number) {
    this.#interval = frameInterval;
    this.#speed = speed;
  }

  /** The time to ask for, which then counts as asked. The first is the playback time itself. */
  takeNext(now: number): number {
    this.#last = this.#findNext(now);
    return this.#last;
  }

  /** Milliseconds until the next frame is near enough to be asked for. */
  getWait(now: number): number {
    return (this.#findNext(now) - now) / this.#speed - RECORDED.ahead;
  }

  /** The first answer may have waited for the recorder to wake up, which says little of those after it. */
  noteAnswer(delay: number): void {
    const known = this.#delay;
    this.#delay = known === undefined ? Math.min(delay, RECORDED.ahead) : (3 * known + delay) / 4;
  }

  #findNext(now: number): number {
    if (this.#last === undefined) return now;
    const delay = this.#delay ?? 0;
    // Faster playing leaves frames out too: the network carries no more of them for it.
    const stride = Math.max(this.#interval, delay / RECORDED.requestsPerPlayer) * this.#speed;
    const arrival = now + Math.min(delay, RECORDED.ahead) * this.#speed;
    const frameAt = (time: number) => Math.floor(time / this.#interval);
    const frame = Math.max(frameAt(this.#last + 1) + 1, frameAt(this.#last + 1 + stride), frameAt(arrival));
    return toWholeTime(frame * this.#interval);
  }
}
