import { onTestFinished, vi } from 'vitest';

type Timer = 'setTimeout' | 'clearTimeout' | 'setInterval' | 'clearInterval';

/** Until the running test ends, time only passes through `vi.advanceTimersByTime`. */
export const stopTimers = (): void => stopAging('setTimeout', 'clearTimeout', 'setInterval', 'clearInterval');

/**
 * Until the running test ends, nothing grows older, and timers go on, but for these. Both clocks stand still, or the device would
 * count as asleep. They go on from where they stand: a new `performance` would begin at 0, and `steadyNow()` go back in a young page.
 */
export function stopAging(...timers: readonly Timer[]): void {
  const age = Math.ceil(performance.now()); // sums of whole numbers stay exact
  vi.useFakeTimers({ toFake: [...timers, 'performance', 'Date'], now: Date.now() - age });
  vi.advanceTimersByTime(age);
  onTestFinished(() => void vi.useRealTimers());
}
