import { LONGEST_FRAME } from '../../tuning';
import { BitReader } from './BitReader';
import { readSps, type Sps } from './readSps';

/**
 * Makes a sequence parameter set say how long a frame may last, and how many frames come ahead of their turn, if it
 * leaves that open. A decoder that isn't told holds back a second of video, or more.
 */
export function completeSps(unit: Uint8Array, depth: number): Uint8Array {
  const sps = readSps(unit);
  const parts = cutApart(new BitReader(unit).toDigits(), sps);
  parts.timing = `1${word(LONGEST_FRAME)}${word(2000)}0`;
  if (sps.vui?.depth === undefined) {
    // No limits to motion and sizes, then the depth, and room for the frames that others refer to.
    parts.restrictions = `11${[0, 0, 15, 15, depth, sps.referenceFrames].map(unsigned).join('')}`;
  }
  return toUnit(parts.head + parts.timing + parts.bufferModels + parts.restrictions);
}

/** A VUI that is missing becomes one without any of its parts. */
function cutApart(digits: string, { vui, vuiStart }: Sps) {
  if (!vui)
    return { head: `${digits.slice(0, vuiStart)}10000`, timing: '0', bufferModels: '000', restrictions: '0' };
  const { timing, bufferModels, restrictions } = vui.starts;
  return {
    head: digits.slice(0, timing),
    timing: digits.slice(timing, bufferModels),
    bufferModels: digits.slice(bufferModels, restrictions),
    restrictions: digits.slice(restrictions, digits.lastIndexOf('1')),
  };
}

const word = (value: number) => value.toString(2).padStart(32, '0');

/** An Exp-Golomb number, as digits. */
function unsigned(value: number): string {
  const digits = (value + 1).toString(2);
  return '0'.repeat(digits.length - 1) + digits;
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
