import type { PlaybackClock } from './Clock';

/** Steers a `LegacySearchPlayerGroup`; a seek there is a new search. */
export type LegacySearchPlayerGroupHandle = {
  /** Live video has none. */
  readonly clock?: PlaybackClock;
  stepForward(): void;
  stepBackward(): void;
};

/** Steers a `PlayerGroup`. One that plays live video ignores it. */
export type PlayerGroupHandle = LegacySearchPlayerGroupHandle & {
  seekToTime(time: Date): void;
};
