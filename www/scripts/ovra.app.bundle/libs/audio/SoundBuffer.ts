import { AudioUtils } from './AudioUtils';

/** Recorded sound that was received, by its place. Places are samples, counted from the start of the search. */
export class SoundBuffer {
  #pieces: readonly { start: number; end: number; samples: Uint8Array }[] = [];

  /** In bytes. */
  get length(): number {
    return this.#pieces.reduce((sum, { samples }) => sum + samples.length, 0);
  }

  add(start: number, samples: Uint8Array): void {
    const end = start + samples.length / AudioUtils.SAMPLE_SIZE_16_BIT;
    this.#pieces = [...this.#pieces, { start, end, samples }];
  }

  dropBefore(place: number): void {
    if (this.#pieces[0] && this.#pieces[0].end <= place)
      this.#pieces = this.#pieces.filter(({ end }) => end > place);
  }

  /** What was never received is silence. */
  read(start: number, end: number): Float32Array<ArrayBuffer> {
    const read = new Float32Array(end - start);
    for (const piece of this.#pieces) {
      const [from, until] = [Math.max(start, piece.start), Math.min(end, piece.end)];
      if (from >= until) continue;
      const bytes = [from, until].map((place) => (place - piece.start) * AudioUtils.SAMPLE_SIZE_16_BIT);
      read.set(AudioUtils.bytesToSamples(piece.samples.subarray(...bytes)), from - start);
    }
    return read;
  }
}
