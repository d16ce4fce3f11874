/*
 * Runs steadyNow on faked clocks: a leap of the date ahead counts as sleep, and one back takes
 * nothing away.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { steadyNow } from './steadyNow';

test('the time goes on through sleep, and never back', () => {
  vi.useFakeTimers({ toFake: ['Date', 'performance'], now: 1e12 });
  onTestFinished(() => void vi.useRealTimers());
  steadyNow(); // takes note of the clocks that this test has set
  const begin = steadyNow();
  const getAge = () => Math.round(steadyNow() - begin);
  /** `performance.now()` stands still. */
  const moveDate = (milliseconds: number) => vi.setSystemTime(Date.now() + milliseconds);

  vi.advanceTimersByTime(5000);
  expect(getAge()).toBe(5000);
  moveDate(60_000);
  expect(getAge()).toBe(65_000);
  // The gap shrinks, so nothing is added to the 60 000 slept: 5000 + 60 000 + 5000 = 70 000.
  moveDate(-3_600_000);
  vi.advanceTimersByTime(5000);
  expect(getAge()).toBe(70_000);
});
