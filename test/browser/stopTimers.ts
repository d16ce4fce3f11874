import { onTestFinished, vi } from 'vitest';

/** Until the running test ends, time only passes through `vi.advanceTimersByTime`. */
export function stopTimers(): void {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
}
