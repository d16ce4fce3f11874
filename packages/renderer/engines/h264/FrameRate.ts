/** Learns how far apart the frames of a stream are, from their times. All in milliseconds. */
export class FrameRate {
  #interval: number;
  /** The newest time, and how many frames have carried it: some clocks count whole seconds. */
  #tick: { time: number; frames: number; isFirst: boolean } | undefined;

  constructor(interval: number) {
    this.#interval = interval;
  }

  get interval(): number {
    return this.#interval;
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
    // A camera that pauses, or whose clock is set, says nothing about its frame rate.
    const distance = Math.min(
      Math.max((time - tick.time) / tick.frames, this.#interval / 3),
      3 * this.#interval,
    );
    this.#interval = Math.max(2, this.#interval + (distance - this.#interval) * Math.min(1, tick.frames / 8));
  }
}
