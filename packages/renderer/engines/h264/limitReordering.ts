import { BitReader } from './BitReader';
import { readSps } from './readSps';

/** An Exp-Golomb number, as digits. */
function unsigned(value: number): string {
  const digits = (value + 1).toString(2);
  return '0'.repeat(digits.length - 1) + digits;
}

/** A VUI follows, and has none of the eight parts before its restrictions. */
const EMPTY_VUI = '100000000';

/** Restrictions follow, and those of motion and sizes restrict nothing. */
const NO_LIMITS = `11${[0, 0, 15, 15].map(unsigned).join('')}`;

/**
 * Makes a sequence parameter set that leaves it open say how many frames come ahead of their turn. A decoder that
 * doesn't know this holds back as many as it has room for: a second of video, or more.
 */
export function limitReordering(unit: Uint8Array, depth: number): Uint8Array {
  const { reordering, referenceFrames } = readSps(unit);
  if (reordering.depth !== 'open') return unit;
  const reader = new BitReader(unit);
  const kept = Array.from({ length: reordering.flagAt }, () => reader.bits(1)).join('');
  const vui = reordering.lacks === 'vui' ? EMPTY_VUI : '';
  return toUnit(kept + vui + NO_LIMITS + unsigned(depth) + unsigned(referenceFrames));
}

/** A unit ends with a one, and has a 03 wherever two zeros could begin a start code. */
function toUnit(digits: string): Uint8Array {
  const bytes: number[] = [];
  for (const eight of `${digits}1`.match(/.{1,8}/g) ?? []) {
    const byte = Number.parseInt(eight.padEnd(8, '0'), 2);
    if (byte <= 3 && bytes.at(-1) === 0 && bytes.at(-2) === 0) bytes.push(3);
    bytes.push(byte);
  }
  return Uint8Array.from(bytes);
}
