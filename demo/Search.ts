import { clamp, sumBy } from 'es-toolkit';
import { frameAt, timeOfFrame } from './frameTimes';
import type { Span } from './pictures/motion';
import type { SearchKind } from './steering';

/** Speeds are hundredths of this one; negative ones play backwards. */
export const NORMAL_SPEED = 100;

/** How the frames of searches come from their recorder, from the first one on. */
export type Retrieval = {
  /** Milliseconds until all of them are there. */
  readonly duration: number;
  /** The part of them, from 0 to 1, after which no more come, and the status that tells why. */
  stop?: { part: number; reason: 'errorSpace' | 'errorUnknown' };
};

/** So many of its frames are there when a search is answered. */
const FIRST_PART = 0.05;

type Findings = {
  kind?: SearchKind;
  /** The pictures of all its cameras. */
  frames?: number;
  /** Of its fastest camera. */
  frameRate?: number;
  /** When any of them has recorded, in order. */
  recorded?: readonly Span[];
  retrieval?: Retrieval;
};

/**
 * A search in recordings: one position for all its cameras, which moves by the clock, also through gaps. Where it gets to
 * frames that are still to come, it waits for them.
 */
export class Search {
  readonly kind: SearchKind;
  readonly frames: number;
  readonly #frameRate: number;
  readonly #recorded: readonly Span[];
  readonly #retrieval: Retrieval;
  #speed = 0;
  /** Where it stood when it was last steered, and when that was. */
  #last: { time: number; at: number };
  readonly #openedAt = Date.now();

  /** It begins paused, at its start. */
  constructor(
    readonly span: Span,
    {
      kind = 'search',
      frames = 0,
      frameRate = 1,
      recorded = [span],
      retrieval = { duration: 0 },
    }: Findings = {},
  ) {
    this.kind = kind;
    this.frames = frames;
    this.#frameRate = frameRate;
    this.#recorded = recorded;
    this.#retrieval = retrieval;
    this.#last = { time: span.start, at: Date.now() };
  }

  /** How many of its frames have come by now, and whether more will: a name of `SearchStatusType`. */
  get status(): { state: 'unknown' | 'complete' | 'errorSpace' | 'errorUnknown'; retrieved: number } {
    const { part = 1, reason = 'complete' } = this.#retrieval.stop ?? {};
    const retrieved = this.#retrievedPart;
    return {
      state: retrieved < part ? 'unknown' : reason,
      retrieved: Math.floor(retrieved * this.frames),
    };
  }

  /** Whether it can show a time: nothing outside of what was searched, and no frame that is still to come. */
  has(time: Date): boolean {
    return this.span.start <= +time && +time <= this.#reached;
  }

  /** Where the frames end that have come by now. */
  get #reached(): number {
    return this.#timeAt(this.#retrievedPart);
  }

  get #retrievedPart(): number {
    const { duration, stop } = this.#retrieval;
    const spent = duration > 0 ? (Date.now() - this.#openedAt) / duration : 1;
    return Math.min(FIRST_PART + (1 - FIRST_PART) * spent, stop?.part ?? 1);
  }

  /** Where a part of its frames ends. */
  #timeAt(part: number): number {
    let left = part * sumBy(this.#recorded, ({ start, end }) => end - start);
    for (const { start, end } of this.#recorded) {
      if (left < end - start) return Math.floor(start + left);
      left -= end - start;
    }
    return this.span.end;
  }

  /** Where it stands, in milliseconds since 1970. */
  get time(): number {
    const played = ((Date.now() - this.#last.at) * this.#speed) / NORMAL_SPEED;
    return clamp(Math.floor(this.#last.time + played), this.span.start, this.#reached);
  }

  /** The frame at which it stands; 0 at its start. */
  get frame(): number {
    return frameAt(this.time, this.#frameRate) - frameAt(this.span.start, this.#frameRate);
  }

  /** 0 once it has run into either end. */
  get speed(): number {
    const last = this.#timeAt(this.#retrieval.stop?.part ?? 1);
    return this.time === (this.#speed > 0 ? last : this.span.start) ? 0 : this.#speed;
  }

  play(speed: number): void {
    this.#moveTo(this.time);
    this.#speed = speed;
  }

  step(frames: number): void {
    const present = frameAt(this.time, this.#frameRate);
    const frame = frames === 0 ? present : this.#findFrame(present, frames);
    this.#moveTo(timeOfFrame(frame, this.#frameRate));
  }

  /** Counts recorded frames alone. Beyond the last one there is nowhere to go. */
  #findFrame(present: number, steps: number): number {
    const firstFrom = (time: number) => Math.ceil((time * this.#frameRate) / 1000);
    const stretches = this.#recorded.map(({ start, end }) => ({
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
    this.#last = { time: clamp(time, this.span.start, this.#reached), at: Date.now() };
  }
}
