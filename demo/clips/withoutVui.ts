import { type AccessUnit, isSps } from './accessUnits';

const HIGH_PROFILE = 100;

/** The same frame from an encoder that writes no VUI. */
export const withoutVui = (frame: AccessUnit): AccessUnit => ({
  ...frame,
  nalUnits: frame.nalUnits.map((nalUnit) => (isSps(nalUnit) ? cutOffVui(nalUnit) : nalUnit)),
});

/** Reads only what the SPS of our clips holds: no scaling lists, no fields, and no escaped byte before the VUI. */
function cutOffVui(sps: Buffer): Buffer {
  const bits = [...sps].map((byte) => byte.toString(2).padStart(8, '0')).join('');
  let at = 32; // the NAL header, the profile, its constraints and the level
  const readFlag = () => bits[at++] === '1';
  const readNumber = () => {
    const start = at;
    at += 2 * (bits.indexOf('1', at) - at) + 1;
    return Number.parseInt(bits.slice(start, at), 2) - 1;
  };
  const skip = (numbers: number, flags = 0) => {
    for (let left = numbers; left > 0; left--) readNumber();
    at += flags;
  };

  skip(1); // its id
  if (sps[1] === HIGH_PROFILE) skip(3, 2); // the chroma format, two depths; bypass, scaling lists
  skip(1); // the length of frame numbers
  if (readNumber() === 0) skip(1); // the type of order counts, and their length
  skip(1, 1); // reference frames; gaps
  skip(2, 2); // width, height; frames only, direct inference
  if (readFlag()) skip(4); // cropping

  const bytes = `${bits.slice(0, at)}01`.match(/.{1,8}/g) ?? []; // no VUI, and the bit that ends a unit
  return Buffer.from(bytes.map((byte) => Number.parseInt(byte.padEnd(8, '0'), 2)));
}
