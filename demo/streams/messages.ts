import type { AccessUnit } from '../clips/accessUnits';
import type { Frame } from '../pictures/Pictures';

const START_CODE = Buffer.from([0, 0, 0, 1]);

const SEI = 6;
const USER_DATA_UNREGISTERED = 5;
const TRAILING_BITS = 0x80;

/** Sixteen bytes that tell our user data from that of others. */
const IDENTIFIER = Buffer.from('demo web service');

/** The message of a JPEG stream. */
export const jpegMessage = ({ jpeg, time }: Frame): Buffer => Buffer.concat([frameHead(time, true), jpeg]);

/** The message of an H.264 stream. Its head travels in an SEI, which decoders pass over. */
export function h264Message({ nalUnits, isKeyFrame }: AccessUnit, time: number): Buffer {
  const userData = [...IDENTIFIER, ...frameHead(time, isKeyFrame)];
  const sei = escapeZeros([SEI, USER_DATA_UNREGISTERED, userData.length, ...userData, TRAILING_BITS]);
  return Buffer.concat([sei, ...nalUnits].flatMap((nalUnit) => [START_CODE, nalUnit]));
}

/** The time, four bytes of flags of which none is set, and the mark of a key frame. */
const frameHead = (time: number, isKeyFrame: boolean) =>
  Buffer.concat([Buffer.from(new Date(time).toISOString()), Buffer.alloc(4), Buffer.of(isKeyFrame ? 1 : 0)]);

/** Puts a 3 after two zeros where they could pass for a start code, as the flags of a key frame would. */
function escapeZeros(bytes: readonly number[]): Buffer {
  const escaped: number[] = [];
  for (const byte of bytes) {
    if (byte <= 3 && escaped.at(-1) === 0 && escaped.at(-2) === 0) escaped.push(3);
    escaped.push(byte);
  }
  return Buffer.from(escaped);
}
