import { onTestFinished } from 'vitest';
import type { End } from '../inside/habits/replace';

/** Gives the running test a browser with one more habit of real ones, see `test/inside/habits/`. */
export const playHabit = (begin: () => End): void => onTestFinished(begin());
