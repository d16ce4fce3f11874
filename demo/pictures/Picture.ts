import type { Owner } from '../thumbnailOwners';
import type { SceneName } from './scenes';

export type Rectangle = { x: number; y: number; width: number; height: number };

/** Degrees to the right and up from where a camera points at home, and how many times closer everything seems. */
export type Aim = { readonly pan: number; readonly tilt: number; readonly zoom: number };

/** What a picture shows, where that isn't just what the camera sees from home. */
export type Sight =
  /** A rectangle of its picture, in pixels of the whole. */
  | {
      readonly kind: 'part';
      readonly whole: { readonly width: number; readonly height: number };
      readonly part: Rectangle;
    }
  /** What a camera sees that has turned. While it turns, the picture is soft. */
  | { readonly kind: 'aimed'; readonly aim: Aim; readonly isTurning: boolean }
  /** What a fisheye camera sees all around, laid out in strips above each other. */
  | { readonly kind: 'unrolled'; readonly strips: readonly Strip[] };

/** Where the middle of a strip looks, and how many degrees it shows across and down. */
export type Strip = {
  readonly pan: number;
  readonly tilt: number;
  readonly across: number;
  readonly down: number;
};

/** All that decides how a picture looks: the same values always give the same picture. */
export type Picture = {
  readonly scene: SceneName;
  /** What the camera writes into its picture beside the clock; without it, there is no clock either. */
  readonly name?: string;
  readonly width: number;
  readonly height: number;
  readonly sight?: Sight;
  /** Of the JPEG, 1 to 100. */
  readonly quality: number;
  /** Milliseconds since 1970. */
  readonly time: number;
  /** How far the camera's clock is ahead of Greenwich; left out, it shows the time of this machine. */
  readonly minutesEastOfGreenwich?: number;
  /** Written into the picture as the squares of `frameNumbers.ts`. */
  readonly number?: number;
  /** Written as the squares of `frameOwners.ts` into a numbered frame, and as those of `thumbnailOwners.ts` otherwise. */
  readonly owner?: Owner;
};
