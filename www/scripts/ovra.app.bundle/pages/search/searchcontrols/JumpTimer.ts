import { goToTime } from '../../../utils/search/goToTime';

/** Milliseconds. */
const JUMP_INTERVAL = 1000;

/**
 * Makes the jumps of playback over gaps. A recording that lies in many small pieces would stutter, so there is a pause
 * after each jump in it, in which the time runs through the gaps.
 */
export class JumpTimer {
  #timer: number | undefined;

  readonly createTimer = (time: Date, isTimerNeeded: boolean): void => {
    if (this.#timer !== undefined) return;
    goToTime(time, 1);
    if (isTimerNeeded) this.#timer = window.setTimeout(this.clearTimer, JUMP_INTERVAL);
  };

  /** For when the user moves the time. */
  readonly clearTimer = (): void => {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  };
}
