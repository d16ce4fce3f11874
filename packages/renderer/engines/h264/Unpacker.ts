import type { StreamFrame } from '../../frameHead';
import type { ParameterSets } from './mp4';
import { NalType, splitUnits, typeOf } from './nalUnits';
import { readSps, type Sps } from './readSps';

/** One picture of a stream, with what a decoder must know for it. */
export type CodedFrame = {
  units: readonly Uint8Array[];
  firstSlice: Uint8Array;
  parameters: ParameterSets;
  sequence: Sps;
  time: number;
  /** The camera offers it as a place to begin. It may be a mere recovery point, at which not every decoder can. */
  isKey: boolean;
  /** Nothing from here on depends on anything before. */
  isIdr: boolean;
};

/** Finds the pictures in the messages of one stream. */
export class Unpacker {
  #sps: { unit: Uint8Array; sequence: Sps } | undefined;
  #pps: Uint8Array[] = [];
  #hasBegun = false;

  /** Gives nothing for a message without a picture, and for frames before the first key frame. */
  unpack({ data, isIframe }: StreamFrame, time: number): CodedFrame | undefined {
    const units = splitUnits(data).filter(
      (unit) => typeOf(unit) >= NalType.slice && typeOf(unit) <= NalType.pps,
    );
    const ofType = (type: number) => units.filter((unit) => typeOf(unit) === type);
    const [sps] = ofType(NalType.sps);
    const pps = ofType(NalType.pps);
    if (sps) this.#sps = { unit: sps.slice(), sequence: readSps(sps) };
    if (pps.length > 0) this.#pps = pps.map((unit) => unit.slice());

    const [idrSlice] = ofType(NalType.idrSlice);
    const firstSlice = idrSlice ?? ofType(NalType.slice)[0];
    if (!firstSlice || !this.#sps || this.#pps.length === 0) return undefined;
    const isIdr = idrSlice !== undefined;
    const isKey = isIdr || isIframe;
    this.#hasBegun ||= isKey;
    if (!this.#hasBegun) return undefined;
    const { unit, sequence } = this.#sps;
    return { units, firstSlice, parameters: { sps: unit, pps: this.#pps }, sequence, time, isKey, isIdr };
  }
}
