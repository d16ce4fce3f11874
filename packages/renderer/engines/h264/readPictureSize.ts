import type { Size } from '../../screen/geometry';
import { BitReader } from './BitReader';

/** The profiles whose parameters say how colour is coded. */
const HIGH_PROFILES = [100, 110, 122, 244, 44, 83, 86, 118, 128, 138, 139, 134, 135];

const Chroma = { none: 0, quarter: 1, half: 2, full: 3 } as const;

/** Pixels along the side of a macroblock. */
const BLOCK = 16;

/** The size of the pictures that a sequence parameter set describes (H.264, 7.3.2.1.1). */
export function readPictureSize(sps: Uint8Array): Size {
  const reader = new BitReader(sps);
  reader.bits(8); // the unit's header
  const profile = reader.bits(8);
  reader.bits(16); // constraints and level
  reader.unsigned(); // id
  const chroma = HIGH_PROFILES.includes(profile) ? readChroma(reader) : Chroma.quarter;
  reader.unsigned(); // length of frame numbers
  skipPictureOrder(reader);
  reader.unsigned(); // reference frames
  reader.flag(); // gaps in frame numbers

  const columns = reader.unsigned() + 1;
  const rows = reader.unsigned() + 1;
  const fields = reader.flag() ? 1 : 2;
  if (fields === 2) reader.flag(); // adaptive field coding
  reader.flag(); // motion inference
  const isCropped = reader.flag();
  const readCrop = () => (isCropped ? reader.unsigned() + reader.unsigned() : 0);
  return {
    width: columns * BLOCK - readCrop() * (chroma === Chroma.quarter || chroma === Chroma.half ? 2 : 1),
    height: fields * (rows * BLOCK - readCrop() * (chroma === Chroma.quarter ? 2 : 1)),
  };
}

function readChroma(reader: BitReader): number {
  const chroma = reader.unsigned();
  if (chroma === Chroma.full) reader.flag(); // separate planes
  reader.unsigned(); // depth of brightness
  reader.unsigned(); // depth of colour
  reader.flag(); // transform bypass
  const lists = reader.flag() ? (chroma === Chroma.full ? 12 : 8) : 0;
  for (let list = 0; list < lists; list++) if (reader.flag()) skipScalingList(reader, list < 6 ? 16 : 64);
  return chroma;
}

function skipScalingList(reader: BitReader, length: number): void {
  for (let index = 0, scale = 8; index < length && scale !== 0; index++)
    scale = (scale + reader.signed()) & 0xff;
}

function skipPictureOrder(reader: BitReader): void {
  const type = reader.unsigned();
  if (type === 0) reader.unsigned();
  if (type !== 1) return;
  reader.flag();
  reader.signed();
  reader.signed();
  for (let offsets = reader.unsigned(); offsets > 0; offsets--) reader.signed();
}
