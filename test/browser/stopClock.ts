import { flushSync } from 'react-dom';
import { onTestFinished, vi } from 'vitest';

/** Until the running test ends, time only passes through `passTime`. React keeps its own clock. */
export function stopClock(): void {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance'] });
  const isFake = vi.spyOn(vi, 'isFakeTimers').mockReturnValue(false); // or each look of `expect.poll` would pass time
  onTestFinished(() => {
    isFake.mockRestore();
    vi.useRealTimers();
  });
}

/** Lets so many milliseconds pass, and draws what has changed in them. */
export const passTime = (milliseconds: number): void =>
  flushSync(() => void vi.advanceTimersByTime(milliseconds));
