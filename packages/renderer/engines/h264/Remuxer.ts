import {
  join,
  mediaTypeOf,
  type ParameterSets,
  type Sample,
  type Segment,
  writeFragment,
  writeInitSegment,
} from './mp4';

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

  /** Takes frames in the order of decoding. None that comes later may be shown before one of them. */
  remux(samples: readonly (Sample & { parameters: ParameterSets })[]): Remuxed {
    const [first] = samples;
    const init = first?.isKey ? this.#announce(first.parameters) : undefined;
    const fragments = samples.map((sample, index) => {
      // Each is decoded before any that follows is shown: WebKit takes no frame that is shown ahead of its decoding time.
      const deadlines = samples.slice(index).map(({ position }, later) => position - later);
      const decodedAt = Math.min(this.#decodingTime, ...deadlines);
      this.#decodingTime = decodedAt + sample.duration;
      return writeFragment(++this.#fragments, sample, decodedAt);
    });
    return { init, media: join(fragments.flat()) };
  }

  #announce(parameters: ParameterSets): Remuxed['init'] {
    const content = [parameters.sps, ...parameters.pps].join(' ');
    if (content === this.#announced) return undefined;
    this.#announced = content;
    return { mediaType: mediaTypeOf(parameters), segment: writeInitSegment(parameters) };
  }
}
