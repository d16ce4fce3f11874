import type { Size } from '../../screen/geometry';
import { BitReader } from './BitReader';

/** The profiles whose parameters say how colour is coded. */
const HIGH_PROFILES = [100, 110, 122, 244, 44, 83, 86, 118, 128, 138, 139, 134, 135];

const Chroma = { none: 0, quarter: 1, half: 2, full: 3 } as const;
const USUAL_COLOURS = { chroma: Chroma.quarter, hasPlanes: false };

/** Pixels along the side of a macroblock. */
const BLOCK = 16;

/** How wide a pixel is compared to its height. */
export type PixelShape = readonly [width: number, height: number];

export const SQUARE: PixelShape = [1, 1];

/** The shapes that have a number (H.264, table E-1). The first one is left open, and means the usual. */
const SHAPES: readonly PixelShape[] = [
  SQUARE,
  SQUARE,
  [12, 11],
  [10, 11],
  [16, 11],
  [40, 33],
  [24, 11],
  [20, 11],
  [32, 11],
  [80, 33],
  [18, 11],
  [15, 11],
  [64, 33],
  [160, 99],
  [4, 3],
  [3, 2],
  [2, 1],
];
const OTHER_SHAPE = 255;

/** What a sequence parameter set says. */
export type Sps = {
  size: Size;
  referenceFrames: number;
  /** How a slice tells its place in the order of showing. Without this, frames are shown as they come. */
  order: OrderCoding | undefined;
  /** The bit that says whether a VUI follows. */
  vuiStart: number;
  vui: Vui | undefined;
};

export type OrderCoding = { hasPlanes: boolean; hasFields: boolean; numberBits: number; orderBits: number };

/** The optional last part of a sequence parameter set. */
export type Vui = {
  pixelShape: PixelShape;
  /** Milliseconds from one frame to the next. */
  interval: number | undefined;
  /** How many frames at most come ahead of one that is shown before them. */
  depth: number | undefined;
  /** The bits at which some of its parts begin. */
  starts: { timing: number; bufferModels: number; restrictions: number };
};

/** Reads a sequence parameter set (H.264, 7.3.2.1.1). */
export function readSps(unit: Uint8Array): Sps {
  const reader = new BitReader(unit);
  reader.bits(8); // the unit's header
  const profile = reader.bits(8);
  reader.bits(16); // constraints and level
  reader.unsigned(); // id
  const { chroma, hasPlanes } = HIGH_PROFILES.includes(profile) ? readColours(reader) : USUAL_COLOURS;
  const numberBits = reader.unsigned() + 4;
  const orderBits = readOrderBits(reader);
  const referenceFrames = reader.unsigned();
  reader.flag(); // gaps in frame numbers

  const columns = reader.unsigned() + 1;
  const rows = reader.unsigned() + 1;
  const hasFields = !reader.flag();
  if (hasFields) reader.flag(); // adaptive field coding
  reader.flag(); // motion inference
  const isCropped = reader.flag();
  const readCrop = () => (isCropped ? reader.unsigned() + reader.unsigned() : 0);
  const size = {
    width: columns * BLOCK - readCrop() * (chroma === Chroma.quarter || chroma === Chroma.half ? 2 : 1),
    height: (hasFields ? 2 : 1) * (rows * BLOCK - readCrop() * (chroma === Chroma.quarter ? 2 : 1)),
  };
  const order = orderBits ? { hasPlanes, hasFields, numberBits, orderBits } : undefined;
  return { size, referenceFrames, order, vuiStart: reader.position, vui: readVuiIfWhole(reader) };
}

function readColours(reader: BitReader): { chroma: number; hasPlanes: boolean } {
  const chroma = reader.unsigned();
  const hasPlanes = chroma === Chroma.full && reader.flag();
  reader.unsigned(); // depth of brightness
  reader.unsigned(); // depth of colour
  reader.flag(); // transform bypass
  const lists = reader.flag() ? (chroma === Chroma.full ? 12 : 8) : 0;
  for (let list = 0; list < lists; list++) if (reader.flag()) skipScalingList(reader, list < 6 ? 16 : 64);
  return { chroma, hasPlanes };
}

function skipScalingList(reader: BitReader, length: number): void {
  for (let index = 0, scale = 8; index < length && scale !== 0; index++)
    scale = (scale + reader.signed()) & 0xff;
}

/** Of the three ways to count pictures, encoders that reorder use the first. */
function readOrderBits(reader: BitReader): number | undefined {
  const type = reader.unsigned();
  if (type === 0) return reader.unsigned() + 4;
  if (type === 1) {
    reader.flag();
    reader.signed();
    reader.signed();
    for (let offsets = reader.unsigned(); offsets > 0; offsets--) reader.signed();
  }
  return undefined;
}

function readVuiIfWhole(reader: BitReader): Vui | undefined {
  try {
    return reader.flag() ? readVui(reader) : undefined;
  } catch {
    return undefined; // some cameras cut theirs short
  }
}

/** H.264, E.1.1. */
function readVui(reader: BitReader): Vui {
  const pixelShape = reader.flag() ? readPixelShape(reader) : SQUARE;
  if (reader.flag()) reader.flag(); // overscan
  if (reader.flag()) {
    reader.bits(4); // format and range
    if (reader.flag()) reader.bits(24); // colours
  }
  if (reader.flag()) for (let field = 0; field < 2; field++) reader.unsigned(); // place of colour samples

  const timing = reader.position;
  const interval = reader.flag() ? readInterval(reader) : undefined;
  const bufferModels = reader.position;
  if ([skipBufferModel(reader), skipBufferModel(reader)].includes(true)) reader.flag(); // low delay
  reader.flag(); // picture structure
  const restrictions = reader.position;
  const depth = reader.flag() ? readDepth(reader) : undefined;
  return { pixelShape, interval, depth, starts: { timing, bufferModels, restrictions } };
}

function readPixelShape(reader: BitReader): PixelShape {
  const number = reader.bits(8);
  if (number !== OTHER_SHAPE) return SHAPES[number] ?? SQUARE;
  const [width, height] = [reader.bits(16), reader.bits(16)];
  return width && height ? [width, height] : SQUARE;
}

function readInterval(reader: BitReader): number {
  const [ticksPerField, ticksPerSecond] = [reader.bits(32), reader.bits(32)];
  reader.flag(); // fixed rate
  return (2000 * ticksPerField) / ticksPerSecond;
}

function readDepth(reader: BitReader): number {
  reader.flag(); // motion across the edges
  for (let limit = 0; limit < 4; limit++) reader.unsigned(); // of sizes and motion
  return reader.unsigned();
}

/** Tells whether there was one. */
function skipBufferModel(reader: BitReader): boolean {
  if (!reader.flag()) return false;
  const buffers = reader.unsigned() + 1;
  reader.bits(8); // scales
  for (let buffer = 0; buffer < buffers; buffer++) {
    reader.unsigned(); // bit rate
    reader.unsigned(); // size
    reader.flag(); // constant rate
  }
  reader.bits(20); // lengths of delays
  return true;
}
