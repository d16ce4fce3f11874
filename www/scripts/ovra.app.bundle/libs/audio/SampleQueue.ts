import { AudioUtils } from './AudioUtils';

/** Samples that follow each other. Set `isJump` where they don't go on from those before. */
export type Stretch = { samples: Float32Array; isJump: boolean };

/** Sound that waits to be played, with the places where something is missing. */
export class SampleQueue {
  #stretches: Stretch[] = [];
  #length = 0;
  /** For what comes next, as long as there is nothing. */
  #isJump = false;

  /** In samples. */
  get length(): number {
    return this.#length;
  }

  append(samples: Float32Array, isJump = false): void {
    if (samples.length === 0) {
      this.#isJump ||= isJump;
      return;
    }
    this.#stretches.push({ samples, isJump: isJump || this.#isJump });
    this.#length += samples.length;
    this.#isJump = false;
  }

  /** The oldest samples, at most so many. They end early before a jump. */
  take(count: number): Stretch {
    const isJump = this.#stretches[0]?.isJump ?? false;
    const taken: Float32Array[] = [];
    for (let missing = count; missing > 0; ) {
      const [first] = this.#stretches;
      if (!first || (first.isJump && taken.length > 0)) break;
      const samples = first.samples.subarray(0, missing);
      taken.push(samples);
      missing -= samples.length;
      if (samples.length === first.samples.length) this.#stretches.shift();
      else this.#stretches[0] = { samples: first.samples.subarray(samples.length), isJump: false };
    }
    const samples = AudioUtils.join(...taken);
    this.#length -= samples.length;
    return { samples, isJump: isJump && samples.length > 0 };
  }

  /** Forgets the oldest samples, so that the sound jumps to those behind them. */
  drop(count: number): void {
    for (let left = Math.min(count, this.#length); left > 0; ) left -= this.take(left).samples.length;
    const [first] = this.#stretches;
    if (count <= 0) return;
    if (first) this.#stretches[0] = { ...first, isJump: true };
    else this.#isJump = true;
  }
}
