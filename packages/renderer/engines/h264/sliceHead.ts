import { BitReader } from './BitReader';
import { NalType, typeOf } from './nalUnits';
import type { OrderCoding } from './readSps';

/** The fields that are read here lie within so many bytes. */
const HEAD_LENGTH = 32;

const SliceType = { b: 1, intra: 2 } as const;

/** Whether a slice refers to no other frame. */
export const isIntra = (slice: Uint8Array): boolean => openSlice(slice).type === SliceType.intra;

/**
 * How far a frame is shown before one that came earlier, in the stream's own steps; 0 for one that is shown after it.
 * Each is given by its first slice.
 */
export function leadOf(slice: Uint8Array, earlier: Uint8Array, coding: OrderCoding): number {
  const { isBFrame, count } = readSliceHead(slice, coding);
  if (!isBFrame) return 0;
  // The count has few bits, and goes round.
  const range = 2 ** coding.orderBits;
  const lead = (readSliceHead(earlier, coding).count - count + range) % range;
  return lead <= range / 2 ? lead : 0;
}

/** Reads as far as needs no parameters (H.264, 7.3.3). */
function openSlice(slice: Uint8Array) {
  const reader = new BitReader(slice.subarray(0, HEAD_LENGTH));
  reader.bits(8); // the unit's header
  reader.unsigned(); // first macroblock
  return { type: reader.unsigned() % 5, reader };
}

function readSliceHead(slice: Uint8Array, { hasPlanes, hasFields, numberBits, orderBits }: OrderCoding) {
  const { type, reader } = openSlice(slice);
  reader.unsigned(); // id of the picture parameters
  if (hasPlanes) reader.bits(2);
  reader.bits(numberBits);
  if (hasFields && reader.flag()) reader.flag(); // which field
  if (typeOf(slice) === NalType.idrSlice) reader.unsigned(); // its id
  return { isBFrame: type === SliceType.b, count: reader.bits(orderBits) };
}
