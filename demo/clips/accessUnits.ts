/** One frame of H.264. */
export type AccessUnit = {
  /** Without start codes. */
  readonly nalUnits: readonly Buffer[];
  readonly isKeyFrame: boolean;
  /** For how many further pictures the encoder has held it back: none, unless there are B-frames. */
  readonly heldBack: number;
};

const SLICE = 1;
const KEY_SLICE = 5;
const SEI = 6;
const SPS = 7;

const USER_DATA_UNREGISTERED = 5;

/** Bytes of the number that says how long a box or a NAL unit is. */
const LENGTH = 4;

const typeOf = (nalUnit: Buffer) => nalUnit.readUInt8() & 0x1f;

export const isSps = (nalUnit: Buffer): boolean => typeOf(nalUnit) === SPS;

/** The encoder writes its settings into such an SEI, where a stream has its head. */
const isUserData = (nalUnit: Buffer) => typeOf(nalUnit) === SEI && nalUnit[1] === USER_DATA_UNREGISTERED;

/**
 * The frames of a clip, in the order of decoding. Ours have one track, one slice in each frame, and their parameter
 * sets in each key frame.
 */
export function accessUnitsOf(mp4: Buffer): AccessUnit[] {
  const media = findBox(mp4, ['mdat']);
  if (!media) throw new Error('The clip holds no frames.');
  const offsets = compositionOffsetsOf(mp4);
  const longest = Math.max(0, ...offsets);
  const accessUnits: AccessUnit[] = [];
  let nalUnits: Buffer[] = [];
  for (let at = 0; at < media.length; at += LENGTH + media.readUInt32BE(at)) {
    const nalUnit = media.subarray(at + LENGTH, at + LENGTH + media.readUInt32BE(at));
    if (!isUserData(nalUnit)) nalUnits.push(nalUnit);
    if (typeOf(nalUnit) !== SLICE && typeOf(nalUnit) !== KEY_SLICE) continue;
    const heldBack = longest - (offsets[accessUnits.length] ?? 0);
    accessUnits.push({ nalUnits, isKeyFrame: nalUnits.some(isSps), heldBack });
    nalUnits = [];
  }
  return accessUnits;
}

/** How many frames after its decoding each frame is shown. A clip without B-frames has no such table. */
function compositionOffsetsOf(mp4: Buffer): number[] {
  const [frameDuration = 1] = readSampleTable(mp4, 'stts');
  return readSampleTable(mp4, 'ctts').map((offset) => offset / frameDuration);
}

/** A number for each frame. After eight bytes, such a table lists how many frames in a row have which number. */
function readSampleTable(mp4: Buffer, name: string): number[] {
  const table = findBox(mp4, ['moov', 'trak', 'mdia', 'minf', 'stbl', name]);
  const numbers: number[] = [];
  for (let at = 8; table && at < table.length; at += 8)
    numbers.push(...Array<number>(table.readUInt32BE(at)).fill(table.readUInt32BE(at + 4)));
  return numbers;
}

/** A file is a row of boxes, each with its length and four letters in front, and some hold further boxes. */
function findBox(boxes: Buffer, [name, ...inner]: readonly string[]): Buffer | undefined {
  if (name === undefined) return boxes;
  for (let at = 0; at < boxes.length; at += boxes.readUInt32BE(at)) {
    const content = at + LENGTH + 4;
    if (boxes.toString('ascii', at + LENGTH, content) === name)
      return findBox(boxes.subarray(content, at + boxes.readUInt32BE(at)), inner);
  }
  return undefined;
}
