/**
 * A numbered frame carries its number as a row of squares in its upper left corner: white for one, black for zero,
 * the highest bit first. No import of Node.js here: browser tests read the numbers back.
 */

import { frameAt } from './frameTimes';

/** A row of squares. All but the number of its bits is in parts of the picture's width and height. */
type Row = { readonly bits: number; readonly top: number; readonly width: number; readonly height: number };

const FRAME: Row = { bits: 20, top: 0, width: 1 / 64, height: 1 / 36 };

export type Size = { readonly width: number; readonly height: number };

/** Those of a whole picture, four bytes each. */
export type Pixels = Size & { readonly data: ArrayLike<number> };

/** The number of the frame that a numbered camera shows at a time, in milliseconds since 1970. */
export const frameNumberAt = (time: number, frameRate: number): number =>
  frameAt(time, frameRate) % 2 ** FRAME.bits;

/** The squares that write a number into a picture of some size, in pixels; in one higher than 16 : 9, as if it were that. */
export function squaresOf(number: number, picture: Size, row = FRAME) {
  const width = row.width * picture.width;
  const pictureHeight = Math.min(picture.height, (picture.width * 9) / 16);
  const height = row.height * pictureHeight;
  return Array.from({ length: row.bits }, (_, index) => ({
    left: index * width,
    top: row.top * pictureHeight,
    width,
    height,
    isWhite: ((number >> (row.bits - 1 - index)) & 1) === 1,
  }));
}

export function readNumber(picture: Pixels, row: Row): number {
  return squaresOf(0, picture, row).reduce((number, { left, top, width, height }) => {
    const pixel = Math.floor(top + height / 2) * picture.width + Math.floor(left + width / 2);
    const green = picture.data[4 * pixel + 1] ?? 0;
    return 2 * number + (green > 127 ? 1 : 0);
  }, 0);
}

export const readFrameNumber = (picture: Pixels): number => readNumber(picture, FRAME);
