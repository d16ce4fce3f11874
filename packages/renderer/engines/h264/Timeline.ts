import { LIVE_EDGE } from '../../tuning';
import type { Sample } from './mp4';
import type { Run } from './Sorter';
import type { CodedFrame } from './Unpacker';

/** A frame in its place, with the time at which it was taken. */
export type Entry = { position: number; time: number; isIdr: boolean };

/**
 * Where the frames of a live stream lie in the video element. They follow each other without a gap whatever their own
 * times say, since a gap would stop it; those times are kept beside them. All in milliseconds.
 */
export class Timeline {
  #entries: Entry[] = [];
  #end = 0;

  /** Where the next frame will lie. */
  get end(): number {
    return this.#end;
  }

  /** Lets the next frame begin where it can be seen, if the element hasn't waited for it at the end: WebKitGTK doesn't. */
  catchUpWith(played: number): void {
    if (played > this.#end) this.#end = Math.round(played + LIVE_EDGE.margin);
  }

  /** Puts frames at the end, each for a whole number of milliseconds. */
  add({ frames, times }: Run, duration: number): (CodedFrame & Sample)[] {
    const positionOf = (turn: number) => this.#end + turn * duration;
    const samples = frames.map((frame) => ({ ...frame, position: positionOf(frame.turn), duration }));
    for (const [turn, time] of times.entries()) {
      const isIdr = frames.some((frame) => frame.turn === turn && frame.isIdr);
      this.#entries.push({ position: positionOf(turn), time, isIdr });
    }
    this.#end = positionOf(frames.length);
    return samples;
  }

  /** The frame that is seen at a position. */
  frameAt(position: number): Entry | undefined {
    return this.#entries.findLast((entry) => entry.position <= position);
  }

  /** What lies behind a position: so many milliseconds, and so many frames. */
  getRestFrom(position: number): { reserve: number; backlog: number } {
    const seen = this.#entries.findLastIndex((entry) => entry.position <= position);
    return { reserve: this.#end - position, backlog: this.#entries.length - 1 - seen };
  }

  /**
   * Forgets what the frame at a position doesn't depend on, and gives where the rest begins, if anything went. That is
   * always an IDR frame: with the frames before a mere recovery point, Chromium would remove all that follow.
   */
  forgetBefore(position: number): number | undefined {
    const idr = this.#entries.findLastIndex((entry) => entry.isIdr && entry.position < position);
    if (idr <= 0) return undefined;
    this.#entries = this.#entries.slice(idr);
    return this.#entries[0]?.position;
  }
}
