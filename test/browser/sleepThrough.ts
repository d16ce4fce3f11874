import { onTestFinished, vi } from 'vitest';

/** Milliseconds by which two clocks of a browser may differ. */
const INACCURACY = 2;

/** Has the device sleep for so many milliseconds at least: the time of day goes on, while timers and `performance.now()` stand still. */
export function sleepThrough(milliseconds: number): void {
  const tell = Date.now.bind(Date);
  const date = vi.spyOn(Date, 'now').mockImplementation(() => tell() + milliseconds + INACCURACY);
  onTestFinished(() => void date.mockRestore());
}
