import { onTestFinished, vi } from 'vitest';

/** Has the device sleep for so many milliseconds: the time of day goes on, while timers and `performance.now()` stand still. */
export function sleepThrough(milliseconds: number): void {
  const tell = Date.now.bind(Date);
  const date = vi.spyOn(Date, 'now').mockImplementation(() => tell() + milliseconds);
  onTestFinished(() => void date.mockRestore());
}
