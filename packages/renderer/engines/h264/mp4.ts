/** Writes fragmented MP4 with one H.264 track. Times are in milliseconds. */
import { type Size, stretchOf } from '../../screen/geometry';
import { type PixelShape, readSps, SQUARE } from './readSps';

type Bytes = Uint8Array | readonly number[];
export type Segment = Uint8Array<ArrayBuffer>;

/** What a decoder must know before the first frame. */
export type ParameterSets = { sps: Uint8Array; pps: readonly Uint8Array[] };

export type Sample = {
  units: readonly Uint8Array[];
  isEntry: boolean;
  /** When it is shown, and for how long. */
  position: number;
  duration: number;
};

const u16 = (value: number) => [(value >> 8) & 0xff, value & 0xff];
const u32 = (value: number) => [...u16(value >>> 16), ...u16(value)];
const zeros = (count: number) => new Uint8Array(count);
const text = (letters: string) => Array.from(letters, (letter) => letter.charCodeAt(0));
const lengthOf = (parts: readonly Bytes[]) => parts.reduce((sum, { length }) => sum + length, 0);

export function join(parts: readonly Bytes[]): Segment {
  const joined = new Uint8Array(lengthOf(parts));
  let at = 0;
  for (const part of parts) {
    joined.set(part, at);
    at += part.length;
  }
  return joined;
}

const HEAD_LENGTH = 8;
const head = (type: string, contentLength: number) => [...u32(HEAD_LENGTH + contentLength), ...text(type)];
const box = (type: string, ...content: Bytes[]) => join([head(type, lengthOf(content)), ...content]);
/** A box that begins with a version byte and three bytes of flags. */
const fullBox = (type: string, versionAndFlags: number, ...content: Bytes[]) =>
  box(type, u32(versionAndFlags), ...content);

const TRACK_ID = 1;
const TRACK = u32(TRACK_ID);
const TICKS_PER_SECOND = u32(1000);
const ONE = 0x10000;
const UPRIGHT = [ONE, 0, 0, 0, ONE, 0, 0, 0, 0x40000000].flatMap(u32);

/** Profile, constraints and level, such as "avc1.42c01f". */
export const codecOf = ({ sps }: ParameterSets): string =>
  `avc1.${Array.from(sps.subarray(1, 4), (byte) => byte.toString(16).padStart(2, '0')).join('')}`;

export const mediaTypeOf = (parameters: ParameterSets): string =>
  `video/mp4; codecs="${codecOf(parameters)}"`;

/** Names no duration: that is how a browser knows a live stream, and shows each frame without waiting for more. */
export function writeInitSegment(parameters: ParameterSets): Segment {
  const { size, vui } = readSps(parameters.sps);
  // Whoever shows a picture whose lines are missing makes it higher by itself.
  const shape = (stretchOf(size) === 1 && vui?.pixelShape) || SQUARE;
  const seenWidth = Math.round((size.width * shape[0]) / shape[1]);
  const times = join([zeros(8), TICKS_PER_SECOND, zeros(4)]);
  const media = box(
    'mdia',
    fullBox('mdhd', 0, times, u16(0x55c4), zeros(2)), // no language
    fullBox('hdlr', 0, zeros(4), text('vide'), zeros(13)),
    box(
      'minf',
      fullBox('vmhd', 1, zeros(8)),
      box('dinf', fullBox('dref', 0, u32(1), fullBox('url ', 1))),
      box(
        'stbl',
        fullBox('stsd', 0, u32(1), writeSampleEntry(parameters, size, shape)),
        ...['stts', 'stsc', 'stco'].map((table) => fullBox(table, 0, zeros(4))),
        fullBox('stsz', 0, zeros(8)),
      ),
    ),
  );
  return join([
    box('ftyp', text('isom'), u32(1), text('isomiso6avc1')),
    box(
      'moov',
      fullBox('mvhd', 0, times, u32(ONE), u16(0x100), zeros(10), UPRIGHT, zeros(24), u32(2)),
      box(
        'trak',
        fullBox('tkhd', 3, zeros(8), TRACK, zeros(24), UPRIGHT, u32(seenWidth * ONE), u32(size.height * ONE)),
        media,
      ),
      box('mvex', fullBox('trex', 0, TRACK, u32(1), zeros(12))),
    ),
  ]);
}

function writeSampleEntry({ sps, pps }: ParameterSets, { width, height }: Size, shape: PixelShape): Segment {
  const withLength = (unit: Uint8Array) => join([u16(unit.length), unit]);
  // Version 1, the profile and level, lengths of four bytes, one sequence parameter set.
  const setup = box(
    'avcC',
    [1],
    sps.subarray(1, 4),
    [0xff, 0xe1],
    withLength(sps),
    [pps.length],
    ...pps.map(withLength),
  );
  const resolution = u32(72 * ONE);
  const picture = [
    u16(width),
    u16(height),
    resolution,
    resolution,
    zeros(4),
    u16(1),
    zeros(32),
    u16(24),
    u16(0xffff),
  ];
  return box('avc1', zeros(6), u16(1), zeros(16), ...picture, setup, box('pasp', ...shape.map(u32)));
}

const OFFSETS_FROM_FRAGMENT = 0x020000;
const LONG_TIME = 0x01000000;
const HAS_OFFSET_DURATION_SIZE_FLAGS_AND_SHIFT = 0x000f01;
const KEY_FRAME = 0x02000000;
const DEPENDENT_FRAME = 0x01010000;
/** Of the `moof` box below, which is always as long. */
const FRAGMENT_HEAD_LENGTH = 104;

/** A box of nothing but numbers of four bytes. With hundreds of frames a second, a buffer for each box would be felt. */
function wordBox(type: string): (...words: number[]) => number[] {
  const name = text(type).reduce((word, letter) => 256 * word + letter);
  return (...words) => [HEAD_LENGTH + 4 * words.length, name, ...words];
}

const [moof, mfhd, traf] = [wordBox('moof'), wordBox('mfhd'), wordBox('traf')];
const [tfhd, tfdt, trun] = [wordBox('tfhd'), wordBox('tfdt'), wordBox('trun')];
const MDAT = text('mdat');

/** One frame as a fragment of its own. Its bytes are copied once. */
export function writeFragment(number: number, sample: Sample, decodedAt: number): Segment {
  const { units, isEntry, position, duration } = sample;
  const size = lengthOf(units) + 4 * units.length;
  const flags = isEntry ? KEY_FRAME : DEPENDENT_FRAME;
  const dataStart = FRAGMENT_HEAD_LENGTH + HEAD_LENGTH;
  const track = traf(
    ...tfhd(OFFSETS_FROM_FRAGMENT, TRACK_ID),
    ...tfdt(LONG_TIME, Math.floor(decodedAt / 2 ** 32), decodedAt),
    ...trun(
      HAS_OFFSET_DURATION_SIZE_FLAGS_AND_SHIFT,
      1,
      dataStart,
      duration,
      size,
      flags,
      position - decodedAt,
    ),
  );

  const fragment = new Uint8Array(dataStart + size);
  let at = 0;
  const write = (bytes: Bytes) => {
    fragment.set(bytes, at);
    at += bytes.length;
  };
  const writeWord = (word: number) => {
    for (let shift = 24; shift >= 0; shift -= 8) fragment[at++] = word >>> shift;
  };
  moof(...mfhd(0, number), ...track).forEach(writeWord);
  writeWord(HEAD_LENGTH + size);
  write(MDAT);
  for (const unit of units) {
    writeWord(unit.length);
    write(unit);
  }
  return fragment;
}
