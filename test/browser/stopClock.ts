import { flushSync } from 'react-dom';
import { onTestFinished, vi } from 'vitest';

/** Until the running test ends, time only passes through `passTime`. React keeps its own clock. */
export function stopClock(): void {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  waitOutsideTime();
}

/** Else each look of `expect.poll` lets a clock that is replaced run on, and a busy machine looks for seconds. */
export function waitOutsideTime(): void {
  const isFake = vi.spyOn(vi, 'isFakeTimers').mockReturnValue(false);
  onTestFinished(() => isFake.mockRestore());
}

/** Lets so many milliseconds pass, and draws what has changed in them. */
export const passTime = (milliseconds: number): void =>
  flushSync(() => void vi.advanceTimersByTime(milliseconds));
