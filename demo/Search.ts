import { clamp } from 'es-toolkit';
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
   */
  constructor(
    readonly span: Span,
    readonly frameRate: number,
    readonly frames = 0,
    readonly kind: SearchKind = 'search',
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
    this.#moveTo(timeOfFrame(frameAt(this.time, this.frameRate) + frames, this.frameRate));
  }

  #moveTo(time: number): void {
    this.#last = { time: clamp(time, this.span.start, this.span.end), at: Date.now() };
  }
}
