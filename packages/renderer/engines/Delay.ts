import { LIVE_DELAY } from '../tuning';

/**
 * How late the frames of a stream are, wherever they have waited: in the network, in the queue of a busy page, in the
 * decoder. The clocks of recorders are seldom right, so the frame that has come quickest is the measure.
 */
export class Delay {
  #leastLag = Number.POSITIVE_INFINITY;
  #last = { time: 0, now: 0 };

  /** A frame of this time has come. `now` is of the page's clock, which nobody sets. All in milliseconds. */
  note(time: number, now: number): void {
    const { drift, setBack } = LIVE_DELAY.recorderClock;
    const hasBeenSet = time < this.#last.time - setBack;
    const known = this.#leastLag + (now - this.#last.now) * drift;
    this.#leastLag = hasBeenSet ? now - time : Math.min(now - time, known);
    this.#last = { time, now };
  }

  /** By how much a frame of this time is later than the quickest. */
  lagOf(time: number, now: number): number {
    return now - time - this.#leastLag;
  }

  /**
   * Whether a frame of this time is too late to pass for a live picture.
   * @param held for how long it may have had to wait for others that come ahead of their turn
   */
  isTooLong(time: number, now: number, held = 0): boolean {
    return this.lagOf(time, now) > LIVE_DELAY.most + held;
  }
}
