import { flushSync } from 'react-dom';
import { vi } from 'vitest';
import { stopTimers } from './stopTimers';

/** Until the running test ends, time only passes through `passTime`. React keeps its own clock. */
export const stopClock = stopTimers;

/** Lets so many milliseconds pass, and draws what has changed in them. */
export const passTime = (milliseconds: number): void =>
  flushSync(() => void vi.advanceTimersByTime(milliseconds));
