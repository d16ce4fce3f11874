/**
 * A thumbnail of a numbered camera tells whose it is by two rows of squares, as large as 80 × 45 pixels need: the id of
 * its recorder, and under it its own. No import of Node.js here: browser tests read them back.
 */

import { type Pixels, readNumber, type Size, squaresOf } from './frameNumbers';

export type Owner = { readonly recorder: number; readonly camera: number };

const RECORDER = { bits: 10, top: 0, width: 1 / 10, height: 1 / 4 };
const CAMERA = { ...RECORDER, bits: 14, top: 1 / 4, width: 1 / 14 };

export const squaresOfOwner = ({ recorder, camera }: Owner, picture: Size) => [
  ...squaresOf(recorder, picture, RECORDER),
  ...squaresOf(camera, picture, CAMERA),
];

/** Reads from the pixels of a whole thumbnail whose it is. */
export const readOwner = (thumbnail: Pixels): Owner => ({
  recorder: readNumber(thumbnail, RECORDER),
  camera: readNumber(thumbnail, CAMERA),
});
