import { completeSps } from './completeSps';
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

/** Repacks the frames of one stream as fragmented MP4. */
export class Remuxer {
  /** What the last initialisation segment said. */
  #announced: string | undefined;
  #fragments = 0;
  /** When the next frame is decoded at the latest. */
  #decodingTime = 0;

  /**
   * Takes frames in the order of decoding. None that comes later may be shown before one of them.
   * @param depth how many frames come ahead of their turn
   */
  remux(samples: readonly (CodedFrame & Sample)[], depth: number): Remuxed {
    const [first] = samples;
    const init = first?.isKey ? this.#announce(first.parameters, depth) : undefined;
    const fragments = samples.map((sample, index) => {
      // Each is decoded before any that follows is shown: WebKit takes no frame that is shown ahead of its decoding time.
      const deadlines = samples.slice(index).map(({ position }, later) => position - later);
      const decodedAt = Math.min(this.#decodingTime, ...deadlines);
      this.#decodingTime = decodedAt + sample.duration;
      // Decoders read the parameters among the frames too, so those must say the same.
      const units = sample.units.map((unit) =>
        typeOf(unit) === NalType.sps ? completeSps(unit, depth) : unit,
      );
      return writeFragment(++this.#fragments, { ...sample, units }, decodedAt);
    });
    return { init, media: fragments.reduce((before, fragment) => join([before, fragment])) };
  }

  #announce({ sps, pps }: ParameterSets, depth: number): Remuxed['init'] {
    const parameters = { sps: completeSps(sps, depth), pps };
    const content = [parameters.sps, ...pps].join(' ');
    if (content === this.#announced) return undefined;
    this.#announced = content;
    return { mediaType: mediaTypeOf(parameters), segment: writeInitSegment(parameters) };
  }
}
