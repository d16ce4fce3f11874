import { LIVE_EDGE } from '../../tuning';

/**
 * Keeps a live stream as fresh as its network allows. A frame that comes late stops the video element, which from then
 * on has that much in reserve; a reserve that no frame has needed for a while is played away.
 */
export class LiveEdge {
  #isHurrying = false;
  /** When a frame last came with little time to spare. */
  #tightAt = Number.NEGATIVE_INFINITY;

  /**
   * @param wait how long a frame that has just come will wait for its turn, in milliseconds
   * @returns the rate to play at, or that the frames before this one are to be left out
   */
  advise(wait: number, now: number): number | 'jump' {
    if (wait > LIVE_EDGE.jumpFrom) return 'jump';
    if (wait <= LIVE_EDGE.hurryFrom) this.#tightAt = now;
    this.#isHurrying = this.#isHurrying
      ? wait > LIVE_EDGE.hurryUntil
      : now - this.#tightAt > LIVE_EDGE.memory;
    return this.#isHurrying ? LIVE_EDGE.hurryRate : 1;
  }
}
