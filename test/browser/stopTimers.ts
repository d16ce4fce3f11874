import { onTestFinished, vi } from 'vitest';

/** Until the running test ends, timers only come through `vi.advanceTimersByTime`. */
export const stopTimers = (): void =>
  replaceUntilEnd(['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance']);

/** Until the running test ends, nothing grows older, and timers go on. */
export const stopAging = (): void => replaceUntilEnd(['performance', 'Date']);

/** The clocks go on from where they stand: a new `performance` would begin at 0, and `steadyNow()` go back in a young page. */
function replaceUntilEnd(toFake: NonNullable<Parameters<typeof vi.useFakeTimers>[0]>['toFake']): void {
  const age = Math.ceil(performance.now()); // sums of whole numbers stay exact
  vi.useFakeTimers({ toFake, now: Date.now() - age });
  vi.advanceTimersByTime(age);
  onTestFinished(() => void vi.useRealTimers());
}
