import { AudioUtils } from './AudioUtils';

/** On each side of its middle the filter reaches over this many of its own zeros. More are sharper, and cost more. */
const ZEROS = 16;

/** The values of the filter that are worked out between two of its zeros. What lies between them is a straight line. */
const STEPS = 512;

/** The filter begins to fall before the highest tone that the lower of the two rates can hold, so that nothing folds back. */
const ROLL_OFF = 0.92;

/** One half of the filter, from its middle outwards: a sine that dies away under a Kaiser window. */
const FILTER = createFilter(8);

function createFilter(steepness: number): Float32Array {
  const bessel = (x: number) => {
    let [sum, term] = [1, 1];
    for (let k = 1; term > sum * 1e-12; k++) {
      term *= (x / 2 / k) ** 2;
      sum += term;
    }
    return sum;
  };
  return Float32Array.from({ length: ZEROS * STEPS + 2 }, (_, index) => {
    const x = index / STEPS;
    if (x >= ZEROS) return 0;
    const window = bessel(steepness * Math.sqrt(1 - (x / ZEROS) ** 2)) / bessel(steepness);
    return x === 0 ? 1 : (window * Math.sin(Math.PI * x)) / (Math.PI * x);
  });
}

/**
 * Brings sound from one rate to another. It takes the sound piece by piece, and gives what a single piece would have
 * given, so that nothing is heard at the joints. The last moments of a piece come with the next one, or with `flush`.
 */
export class Resampler {
  readonly #ratio: number;
  /** Below 1 where the rate is lowered. */
  readonly #cutoff: number;
  /** How many samples before and after a moment count for it. */
  readonly #reach: number;
  /** What still counts for the samples to come. It begins with silence. */
  #kept: Float32Array;
  /** Where the next sample lies in `#kept`. */
  #position: number;

  constructor(fromRate: number, toRate: number) {
    this.#ratio = fromRate / toRate;
    this.#cutoff = ROLL_OFF * Math.min(1, toRate / fromRate);
    this.#reach = Math.ceil(ZEROS / this.#cutoff);
    this.#kept = new Float32Array(this.#reach);
    this.#position = this.#reach;
  }

  /** @param speed plays a little faster above 1, and slower below; it may change with each piece */
  process(samples: Float32Array, speed = 1): Float32Array<ArrayBuffer> {
    const input = AudioUtils.join(this.#kept, samples);
    const step = this.#ratio * speed;
    const end = input.length - this.#reach;
    const output = new Float32Array(Math.max(0, Math.ceil((end - this.#position) / step)));
    for (let index = 0; index < output.length; index++) {
      output[index] = this.#sampleAt(input, this.#position + index * step);
    }
    this.#position += output.length * step;
    const start = Math.max(0, Math.floor(this.#position) - this.#reach);
    this.#kept = input.slice(start);
    this.#position -= start;
    return output;
  }

  /** What is left when no further piece comes. */
  flush(): Float32Array<ArrayBuffer> {
    return this.process(new Float32Array(this.#reach));
  }

  #sampleAt(input: Float32Array, position: number): number {
    const first = Math.max(0, Math.ceil(position - this.#reach));
    const last = Math.min(input.length - 1, Math.floor(position + this.#reach));
    let sum = 0;
    for (let index = first; index <= last; index++) {
      const distance = Math.abs(index - position) * this.#cutoff * STEPS;
      const place = Math.floor(distance);
      if (place >= FILTER.length - 1) continue;
      const [before = 0, after = 0] = [FILTER[place], FILTER[place + 1]];
      sum += (input[index] ?? 0) * (before + (after - before) * (distance - place));
    }
    return sum * this.#cutoff;
  }
}
