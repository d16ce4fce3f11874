/**
 * A frame of a numbered camera also tells whose it is, by two rows of squares under its number: the id of its recorder, and
 * its own or that of the digital-PTZ view. No import of Node.js here: browser tests read them back.
 */

import { type Pixels, readNumber, type Size, squaresOf } from './frameNumbers';
import type { Owner } from './thumbnailOwners';

const RECORDER = { bits: 10, top: 1 / 36, width: 1 / 64, height: 1 / 36 };
const CAMERA = { ...RECORDER, bits: 14, top: 2 / 36 };

/** The squares are as high as in a picture of 16 : 9: a panorama is so flat that nobody could read them. */
const usualSize = ({ width }: Size): Size => ({ width, height: (width * 9) / 16 });

export const squaresOfFrameOwner = ({ recorder, camera }: Owner, picture: Size) => [
  ...squaresOf(recorder, usualSize(picture), RECORDER),
  ...squaresOf(camera, usualSize(picture), CAMERA),
];

/** Reads from the pixels of a whole JPEG frame, or of its upper part, whose it is; H.264 doesn't tell it. */
export function readFrameOwner(frame: Pixels): Owner {
  const pixels = { ...usualSize(frame), data: frame.data };
  return { recorder: readNumber(pixels, RECORDER), camera: readNumber(pixels, CAMERA) };
}
