import { LONGEST_TURN } from '../../tuning';

/** So many distances that agree with each other are no accident: the camera has another frame rate. */
const PROOF = 3;

/** Distances agree when the longest is no more than so many times the shortest. */
const WAVERING = 1.5;

/** Learns how far apart the frames of a stream are, from their times. All in milliseconds. */
export class FrameRate {
  #interval: number;
  #distances: number[] = [];
  /** The newest time, and how many frames have carried it: some clocks count whole seconds. */
  #tick: { time: number; frames: number; isFirst: boolean } | undefined;

  constructor(interval: number) {
    this.#interval = interval;
  }

  get interval(): number {
    return this.#interval;
  }

  /** How long a frame takes on the timeline. */
  get turn(): number {
    return Math.min(this.#interval, LONGEST_TURN);
  }

  note(time: number): void {
    const tick = this.#tick;
    if (tick?.time === time) {
      tick.frames += 1;
      return;
    }
    // A clock of whole seconds leaves some out while the camera pauses.
    const hasPaused = tick !== undefined && tick.frames > 1 && time - tick.time > 1000;
    this.#tick = { time, frames: 1, isFirst: !tick || hasPaused };
    if (!tick || tick.isFirst || hasPaused) return; // the stream began, or paused, somewhere within that one
    const distance = (time - tick.time) / tick.frames;
    this.#distances = [distance, ...this.#distances].slice(0, PROOF);
    if (this.#hasChanged()) {
      this.#interval = distance;
      return;
    }
    // A camera that pauses, or whose clock is set, says nothing about its frame rate.
    const credible = Math.min(Math.max(distance, this.#interval / 3), 3 * this.#interval);
    this.#interval = Math.max(2, this.#interval + (credible - this.#interval) * Math.min(1, tick.frames / 8));
  }

  /** Cameras send more frames as soon as something moves. */
  #hasChanged(): boolean {
    const [shortest, longest] = [Math.min(...this.#distances), Math.max(...this.#distances)];
    const isSteady = this.#distances.length === PROOF && shortest > 0 && longest < WAVERING * shortest;
    return isSteady && (this.#interval > WAVERING * shortest || WAVERING * this.#interval < longest);
  }
}
