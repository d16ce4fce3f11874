import { completeSps, type Findings } from './completeSps';
import {
  join,
  mediaTypeOf,
  type ParameterSets,
  type Sample,
  type Segment,
  writeFragment,
  writeInitSegment,
} from './mp4';
import { NalType, typeOf } from './nalUnits';
import type { CodedFrame } from './Unpacker';

/** Frames in the form that a media source takes. */
export type Remuxed = {
  /** Goes first, at the start and whenever the camera's parameters have changed. */
  init?: { mediaType: string; segment: Segment };
  media: Segment;
};

/** Milliseconds by which the time between frames may be off before it counts as another. */
const WAVERING = 20;

/** Repacks the frames of one stream as fragmented MP4. */
export class Remuxer {
  /** What the last initialisation segment said. */
  #announced: string | undefined;
  #findings: Findings = { depth: 0, interval: 0 };
  #fragments = 0;
  /** When the next frame is decoded at the latest. */
  #decodingTime = 0;

  /** Takes frames in the order of decoding. None that comes later may be shown before one of them. */
  remux(samples: readonly (CodedFrame & Sample)[], findings: Findings): Remuxed {
    const [first] = samples;
    if (first?.isIdr || this.#announced === undefined || findings.depth !== this.#findings.depth)
      this.#adopt(findings);
    const init = first?.isKey ? this.#announce(first.parameters) : undefined;
    const fragments = samples.map((sample, index) => {
      // Each is decoded before any that follows is shown: WebKit takes no frame that is shown ahead of its decoding time.
      const deadlines = samples.slice(index).map(({ position }, later) => position - later);
      const decodedAt = Math.min(this.#decodingTime, ...deadlines);
      this.#decodingTime = decodedAt + sample.duration;
      // Decoders read the parameters among the frames too, so those must say the same.
      const units = sample.units.map((unit) =>
        typeOf(unit) === NalType.sps ? completeSps(unit, this.#findings) : unit,
      );
      return writeFragment(++this.#fragments, { ...sample, units }, decodedAt);
    });
    return { init, media: fragments.reduce((before, fragment) => join([before, fragment])) };
  }

  /** Each change starts the decoder anew, so a frame rate that only wavers makes none. */
  #adopt({ depth, interval }: Findings): void {
    const least = Math.round(interval - WAVERING);
    const isSlower = least > this.#findings.interval + WAVERING;
    this.#findings = { depth, interval: isSlower ? least : this.#findings.interval };
  }

  #announce({ sps, pps }: ParameterSets): Remuxed['init'] {
    const parameters = { sps: completeSps(sps, this.#findings), pps };
    const content = [parameters.sps, ...pps].join(' ');
    if (content === this.#announced) return undefined;
    this.#announced = content;
    return { mediaType: mediaTypeOf(parameters), segment: writeInitSegment(parameters) };
  }
}
