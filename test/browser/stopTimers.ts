import { onTestFinished, vi } from 'vitest';

/** Until the running test ends, time only passes through `vi.advanceTimersByTime`. */
export function stopTimers(): void {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  waitOutsideTime();
}

/** Else each look of `expect.poll` lets a clock that is replaced run on, and a busy machine looks for seconds. */
export function waitOutsideTime(): void {
  const isFake = vi.spyOn(vi, 'isFakeTimers').mockReturnValue(false);
  onTestFinished(() => isFake.mockRestore());
}
