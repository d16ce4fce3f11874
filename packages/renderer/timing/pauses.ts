import { RETRY } from '../tuning';

/** How long to wait for the next attempt, after so many pauses that didn't help. */
export const pauseAfter = (earlierPauses: number): number =>
  Math.min(RETRY.firstPause * 2 ** earlierPauses, RETRY.longestPause);
