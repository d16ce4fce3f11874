/** One frame of H.264: its NAL units, without start codes. */
export type AccessUnit = { readonly nalUnits: readonly Buffer[]; readonly isKeyFrame: boolean };

const SLICE = 1;
const KEY_SLICE = 5;

/** Bytes of the number that says how long a box or a NAL unit is. */
const LENGTH = 4;

/** The frames of a clip. Ours have one track, one slice in each frame and their parameter sets among the frames. */
export function accessUnitsOf(mp4: Buffer): AccessUnit[] {
  const media = mediaDataOf(mp4);
  const accessUnits: AccessUnit[] = [];
  let nalUnits: Buffer[] = [];
  for (let at = 0; at < media.length; at += LENGTH + media.readUInt32BE(at)) {
    const nalUnit = media.subarray(at + LENGTH, at + LENGTH + media.readUInt32BE(at));
    nalUnits.push(nalUnit);
    const type = nalUnit.readUInt8() & 0x1f;
    if (type !== SLICE && type !== KEY_SLICE) continue;
    accessUnits.push({ nalUnits, isKeyFrame: type === KEY_SLICE });
    nalUnits = [];
  }
  return accessUnits;
}

/** A file is a row of boxes, each with its length and four letters in front. */
function mediaDataOf(mp4: Buffer): Buffer {
  for (let at = 0; at < mp4.length; at += mp4.readUInt32BE(at)) {
    const content = at + LENGTH + 4;
    if (mp4.toString('ascii', at + LENGTH, content) === 'mdat')
      return mp4.subarray(content, at + mp4.readUInt32BE(at));
  }
  throw new Error('The clip holds no frames.');
}
