import { leadOf } from './sliceHead';
import type { CodedFrame } from './Unpacker';

/** Frames that are shown one after another. */
export type Run = {
  /** In the order in which they came; `turn` counts that of showing, from 0. */
  frames: readonly (CodedFrame & { turn: number })[];
  /** For each turn. Some cameras stamp a frame when they take it, others when they send it. */
  times: readonly number[];
  /** How many frames the decoder holds back to put them in order. */
  depth: number;
};

/** No encoder puts more B-frames in a row. */
const LONGEST_RUN = 17;

/**
 * Finds out in which order the frames of a stream are shown. Most streams have no B-frames, and their frames pass at
 * once. In the others a frame waits until all have come that are shown before it.
 */
export class Sorter {
  #hasReordered = false;
  /** The frames since the last key frame, for as long as it is only presumed that they are in order. */
  #presumed: CodedFrame[] = [];
  /** The first is shown last; `lead` tells how long before it the others are. */
  #waiting: { frame: CodedFrame; lead: number }[] = [];
  /** The one with which the stream has begun. */
  #first: CodedFrame | undefined;

  /** Gives the runs that are complete with this frame. */
  sort(frame: CodedFrame): Run[] {
    const { order, vui } = frame.sequence;
    if (this.#depthOf(frame) > 0) return this.#hold(frame);
    if (order && vui?.depth === undefined) {
      const previous = this.#presumed.at(-1);
      if (frame.isKey) this.#presumed = [];
      this.#presumed.push(frame);
      this.#hasReordered = previous !== undefined && leadOf(frame.firstSlice, previous.firstSlice, order) > 0;
      // The decoder was told otherwise, and can learn better only at a key frame: it gets them all again.
      if (this.#hasReordered) return this.#presumed.splice(0).flatMap((again) => this.#hold(again));
    }
    return [...this.#hold(frame), ...this.#release()];
  }

  /** Only frames that others refer to are sent ahead of their turn, so there are never more than those. */
  #depthOf({ sequence: { vui, referenceFrames } }: CodedFrame): number {
    return vui?.depth ?? (this.#hasReordered ? referenceFrames : 0);
  }

  #hold(frame: CodedFrame): Run[] {
    const { order } = frame.sequence;
    const first = this.#waiting[0]?.frame;
    const lead = first && order ? leadOf(frame.firstSlice, first.firstSlice, order) : 0;
    this.#first ??= frame;
    if (lead > 0 && first === this.#first) return []; // it builds on frames that were sent before the stream began
    const runs = lead === 0 || this.#waiting.length === LONGEST_RUN ? this.#release() : [];
    this.#waiting.push({ frame, lead });
    return runs;
  }

  #release(): Run[] {
    const waiting = this.#waiting.splice(0);
    const [first] = waiting;
    if (!first) return [];
    const depth = this.#depthOf(first.frame);
    const shown = [...waiting].sort((one, other) => other.lead - one.lead);
    const frames = waiting.map((one) => ({ ...one.frame, turn: shown.indexOf(one) }));
    return [{ frames, times: frames.map(({ time }) => time).sort((one, other) => one - other), depth }];
  }
}
