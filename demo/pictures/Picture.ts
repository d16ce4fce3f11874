import type { Owner } from '../thumbnailOwners';
import type { SceneName } from './scenes';

export type Rectangle = { x: number; y: number; width: number; height: number };

/** A part of a camera's picture, in pixels of the whole. */
export type CutOut = { readonly whole: { width: number; height: number }; part: Rectangle };

/** All that decides how a picture looks: the same values always give the same picture. */
export type Picture = {
  readonly scene: SceneName;
  /** What the camera writes into its picture beside the clock; without it, there is no clock either. */
  readonly name?: string;
  readonly width: number;
  readonly height: number;
  /** What fills the picture, where that isn't all that the camera sees. */
  readonly cutOut?: CutOut;
  /** Of the JPEG, 1 to 100. */
  readonly quality: number;
  /** Milliseconds since 1970. */
  readonly time: number;
  /** How far the camera's clock is ahead of Greenwich; left out, it shows the time of this machine. */
  readonly minutesEastOfGreenwich?: number;
  /** Written into the picture as the squares of `frameNumbers.ts`. */
  readonly number?: number;
  /** Written into a thumbnail as the squares of `thumbnailOwners.ts`. */
  readonly owner?: Owner;
};
