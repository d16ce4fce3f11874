/** Steers a `LegacySearchPlayerGroup`; a seek there is a new search. */
export type LegacySearchPlayerGroupHandle = {
  stepForward(): void;
  stepBackward(): void;
};

/** Steers a `PlayerGroup`. One that plays live video ignores it. */
export type PlayerGroupHandle = LegacySearchPlayerGroupHandle & {
  seekToTime(time: Date): void;
};
