/**
 * A numbered frame carries its number as a row of squares in its upper left corner: white for one, black for zero,
 * the highest bit first. No import of Node.js here: browser tests read the numbers back.
 */

import { frameAt } from './frameTimes';

const BITS = 20;

/** The size of a square, in parts of the picture's width and height. */
const SQUARE = { width: 1 / 64, height: 1 / 36 };

type Size = { readonly width: number; readonly height: number };

/** The number of the frame that a numbered camera shows at a time, in milliseconds since 1970. */
export const frameNumberAt = (time: number, frameRate: number): number =>
  frameAt(time, frameRate) % 2 ** BITS;

/** The squares that write a number into a picture of some size, in pixels. */
export function squaresOf(number: number, picture: Size) {
  const width = SQUARE.width * picture.width;
  const height = SQUARE.height * picture.height;
  return Array.from({ length: BITS }, (_, index) => ({
    left: index * width,
    width,
    height,
    isWhite: ((number >> (BITS - 1 - index)) & 1) === 1,
  }));
}

/** Reads the number from the pixels of a whole picture, four bytes each. */
export function readFrameNumber(picture: Size & { readonly data: ArrayLike<number> }): number {
  return squaresOf(0, picture).reduce((number, { left, width, height }) => {
    const pixel = Math.floor(height / 2) * picture.width + Math.floor(left + width / 2);
    const green = picture.data[4 * pixel + 1] ?? 0;
    return 2 * number + (green > 127 ? 1 : 0);
  }, 0);
}
