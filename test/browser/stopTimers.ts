import { onTestFinished, vi } from 'vitest';

/** Until the running test ends, timers only come through `vi.advanceTimersByTime`. `steadyNow()` runs on, as after sleep. */
export function stopTimers(): void {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
}

/** Until the running test ends, nothing grows older, and timers go on. */
export function stopClock(): void {
  vi.useFakeTimers({ toFake: ['performance', 'Date'] });
  onTestFinished(() => void vi.useRealTimers());
}
