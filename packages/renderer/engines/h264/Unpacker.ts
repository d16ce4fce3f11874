import type { StreamFrame } from '../../frameHead';
import type { ParameterSets } from './mp4';
import { NalType, splitUnits, typeOf } from './nalUnits';
import { readSps, type Sps } from './readSps';
import { isIntra } from './sliceHead';

/** One picture of a stream, with what a decoder must know for it. */
export type CodedFrame = {
  units: readonly Uint8Array[];
  firstSlice: Uint8Array;
  parameters: ParameterSets;
  sequence: Sps;
  time: number;
  /** The camera offers it as a place to begin. It may be a mere recovery point, whose picture is whole only later. */
  isKey: boolean;
  /** The browser may begin here. At a recovery point, Firefox would show nothing for seconds whenever it has run dry. */
  isEntry: boolean;
  /** Nothing from here on depends on anything before. */
  isIdr: boolean;
};

/** A frame as it has come. */
export type ReceivedFrame = Pick<StreamFrame, 'data' | 'isIframe'>;

/** Finds the pictures in the messages of one stream. */
export class Unpacker {
  #sps: { unit: Uint8Array; sequence: Sps } | undefined;
  #pps: Uint8Array[] = [];
  #hasBegun = false;

  /** Gives nothing for a message without a picture, and for frames before the first key frame. */
  unpack({ data, isIframe }: ReceivedFrame, time: number): CodedFrame | undefined {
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
    if (!isKey && !this.#hasBegun) return undefined;
    const isEntry = isKey && (!this.#hasBegun || isIntra(firstSlice));
    this.#hasBegun = true;
    const { unit, sequence } = this.#sps;
    // Firefox also looks for the SEI that announces a recovery point.
    const kept = isEntry ? units : units.filter((other) => typeOf(other) !== NalType.sei);
    return {
      units: kept,
      firstSlice,
      parameters: { sps: unit, pps: this.#pps },
      sequence,
      time,
      isKey,
      isEntry,
      isIdr,
    };
  }
}
