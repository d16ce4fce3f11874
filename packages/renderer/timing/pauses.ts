import { RETRY } from '../tuning';

/** How long to wait for the next attempt, after so many pauses that didn't help. */
export const pauseAfter = (
  earlierPauses: number,
  { firstPause, longestPause }: Pick<typeof RETRY, 'firstPause' | 'longestPause'> = RETRY,
): number => Math.min(firstPause * 2 ** earlierPauses, longestPause);
