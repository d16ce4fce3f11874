/** Milliseconds. A timer that is set for longer runs out at once. */
export const LONGEST_TIMER = 2 ** 31 - 1;
