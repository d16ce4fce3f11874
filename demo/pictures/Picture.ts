import type { SceneName } from './scenes';

/** All that decides how a picture looks: the same values always give the same picture. */
export type Picture = {
  readonly scene: SceneName;
  /** What the camera writes into its picture beside the clock. */
  readonly name: string;
  readonly width: number;
  readonly height: number;
  /** Of the JPEG, 1 to 100. */
  readonly quality: number;
  /** Milliseconds since 1970. */
  readonly time: number;
  /** How far the camera's clock is ahead of Greenwich; left out, it shows the time of this machine. */
  readonly minutesEastOfGreenwich?: number;
  /** Written into the picture as the squares of `frameNumbers.ts`. */
  readonly number?: number;
};
