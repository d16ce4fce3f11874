import type { StreamFrame } from '../../frameHead';
import { mediaTypeOf, type ParameterSets, type Segment, writeFragment, writeInitSegment } from './mp4';
import { NalType, splitUnits, typeOf } from './nalUnits';
import type { Timeline } from './Timeline';

/** A frame in the form that a media source takes. */
export type Remuxed = {
  /** Goes first, at the start and whenever the camera's parameters have changed. */
  init?: { mediaType: string; segment: Segment };
  fragment: Segment;
  /** Where it lies on the media timeline, in milliseconds. */
  position: number;
  isKey: boolean;
};

/** Repacks the access units of one stream as fragmented MP4. */
export class Remuxer {
  readonly #timeline: Timeline;
  #sps: Uint8Array | undefined;
  #pps: Uint8Array[] = [];
  /** What the last initialisation segment said; none before the first key frame. */
  #announced: string | undefined;
  #fragments = 0;

  constructor(timeline: Timeline) {
    this.#timeline = timeline;
  }

  /** Gives nothing for a message without a picture, and for frames before the first key frame. */
  remux({ data, isIframe }: StreamFrame, time: number): Remuxed | undefined {
    const units = splitUnits(data).filter(
      (unit) => typeOf(unit) >= NalType.slice && typeOf(unit) <= NalType.pps,
    );
    const ofType = (type: number) => units.filter((unit) => typeOf(unit) === type);
    const pps = ofType(NalType.pps);
    this.#sps = ofType(NalType.sps)[0]?.slice() ?? this.#sps;
    if (pps.length > 0) this.#pps = pps.map((unit) => unit.slice());

    const hasKeySlice = ofType(NalType.keySlice).length > 0;
    if (!hasKeySlice && ofType(NalType.slice).length === 0) return undefined;
    const isKey = hasKeySlice || isIframe;
    const init =
      isKey && this.#sps && this.#pps.length > 0
        ? this.#announce({ sps: this.#sps, pps: this.#pps })
        : undefined;
    if (this.#announced === undefined) return undefined;

    const place = this.#timeline.add(time, isKey);
    const fragment = writeFragment(++this.#fragments, { units, isKey, ...place });
    return { init, fragment, position: place.position, isKey };
  }

  #announce(parameters: ParameterSets): Remuxed['init'] {
    const content = [parameters.sps, ...parameters.pps].join(' ');
    if (content === this.#announced) return undefined;
    this.#announced = content;
    return { mediaType: mediaTypeOf(parameters), segment: writeInitSegment(parameters) };
  }
}
