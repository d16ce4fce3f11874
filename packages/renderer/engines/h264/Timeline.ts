type Entry = { position: number; time: number; isKey: boolean };

/**
 * Where the frames of a live stream lie in the video element. They follow each other without a gap whatever their own
 * times say, since a gap would stop it; those times are kept beside them. All in milliseconds.
 */
export class Timeline {
  #entries: Entry[] = [];
  #end = 0;
  /** A frame must be given its duration before the next one comes: it is guessed from those before. */
  #interval: number;

  constructor(frameInterval: number) {
    this.#interval = frameInterval;
  }

  add(time: number, isKey: boolean): { position: number; duration: number } {
    const last = this.#entries.at(-1);
    if (last) {
      // A camera that pauses, or whose clock is set, says nothing about its frame rate.
      const distance = Math.min(Math.max(time - last.time, this.#interval / 3), 3 * this.#interval);
      this.#interval = Math.max(2, this.#interval + (distance - this.#interval) / 8);
    }
    const position = Math.round(this.#end);
    this.#end += this.#interval;
    this.#entries.push({ position, time, isKey });
    return { position, duration: Math.round(this.#end) - position };
  }

  /** The time of the frame that is seen at a position. */
  timeAt(position: number): number | undefined {
    return this.#entries.findLast((entry) => entry.position <= position)?.time;
  }

  /** Forgets what the frame at a position doesn't depend on, and gives where the rest begins, if anything went. */
  forgetBefore(position: number): number | undefined {
    const key = this.#entries.findLastIndex((entry) => entry.isKey && entry.position < position);
    if (key <= 0) return undefined;
    this.#entries = this.#entries.slice(key);
    return this.#entries[0]?.position;
  }
}
