import { goToTime } from '../../../utils/search/goToTime';

/** Milliseconds. */
const JUMP_INTERVAL = 1000;

/** Makes the jumps of playback over gaps. While its timer runs there are none, and the time runs through the gap. */
export class JumpTimer {
  #timer: number | undefined;

  /** @param isTimerNeeded where the next gap may come at once, as between many small pieces, which would stutter */
  readonly createTimer = (time: Date, isTimerNeeded: boolean): void => {
    if (this.#timer !== undefined) return;
    goToTime(time, 1);
    if (isTimerNeeded) this.startTimer();
  };

  /** For when the user may be on the way through a gap, tap by tap. */
  readonly startTimer = (): void => {
    this.clearTimer();
    this.#timer = window.setTimeout(this.clearTimer, JUMP_INTERVAL);
  };

  /** For when the user goes elsewhere. */
  readonly clearTimer = (): void => {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  };
}
