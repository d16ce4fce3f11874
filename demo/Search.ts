import { clamp, sumBy } from 'es-toolkit';
import { frameAt, timeOfFrame } from './frameTimes';
import type { Span } from './pictures/motion';
import type { SearchKind } from './steering';

/** Speeds are hundredths of this one; negative ones play backwards. */
export const NORMAL_SPEED = 100;

/** Frames a millisecond: an hour of one camera is there in about a second. */
const RETRIEVAL_RATE = 50;

/** A search in recordings: one position for all its cameras, which moves by the clock, also through gaps. */
export class Search {
  #speed = 0;
  /** Where it stood when it was last steered, and when that was. */
  #last: { time: number; at: number };
  readonly #openedAt = Date.now();

  /**
   * It begins paused, at its start.
   * @param frameRate of its fastest camera
   * @param frames the pictures of all its cameras
   * @param recorded when any of them has recorded, in order
   */
  constructor(
    readonly span: Span,
    readonly frameRate: number,
    readonly frames = 0,
    readonly kind: SearchKind = 'search',
    readonly recorded: readonly Span[] = [span],
  ) {
    this.#last = { time: span.start, at: Date.now() };
  }

  /** How many of its frames have come from the recorder by now. Only its status tells: all of them can be shown. */
  get retrieved(): number {
    return Math.min(this.frames, (Date.now() - this.#openedAt) * RETRIEVAL_RATE);
  }

  /** Where it stands, in milliseconds since 1970. */
  get time(): number {
    const played = ((Date.now() - this.#last.at) * this.#speed) / NORMAL_SPEED;
    return clamp(Math.floor(this.#last.time + played), this.span.start, this.span.end);
  }

  /** The frame at which it stands; 0 at its start. */
  get frame(): number {
    return frameAt(this.time, this.frameRate) - frameAt(this.span.start, this.frameRate);
  }

  /** 0 once it has run into either end. */
  get speed(): number {
    return this.time === (this.#speed > 0 ? this.span.end : this.span.start) ? 0 : this.#speed;
  }

  play(speed: number): void {
    this.#moveTo(this.time);
    this.#speed = speed;
  }

  step(frames: number): void {
    const present = frameAt(this.time, this.frameRate);
    const frame = frames === 0 ? present : this.#findFrame(present, frames);
    this.#moveTo(timeOfFrame(frame, this.frameRate));
  }

  /** Counts recorded frames alone. Beyond the last one there is nowhere to go. */
  #findFrame(present: number, steps: number): number {
    const firstFrom = (time: number) => Math.ceil((time * this.frameRate) / 1000);
    const stretches = this.recorded.map(({ start, end }) => ({
      first: firstFrom(start),
      size: firstFrom(end) - firstFrom(start),
    }));
    const countBefore = (frame: number) =>
      sumBy(stretches, ({ first, size }) => clamp(frame - first, 0, size));
    const last = countBefore(Number.POSITIVE_INFINITY) - 1;
    // In a gap, the next frame is the first step on.
    const from = steps < 0 ? countBefore(present) : countBefore(present + 1) - 1;
    let place = clamp(from + steps, 0, Math.max(0, last));
    for (const { first, size } of stretches) {
      if (place < size) return first + place;
      place -= size;
    }
    return present;
  }

  #moveTo(time: number): void {
    this.#last = { time: clamp(time, this.span.start, this.span.end), at: Date.now() };
  }
}
