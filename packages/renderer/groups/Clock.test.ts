/*
 * Runs a `Clock` on timers that the test moves by hand, while `performance.now()` can jump ahead
 * without any tick, as in sleep or a background tab.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { stopTimers } from '../../../test/browser/stopTimers';
import { RECORDED } from '../tuning';
import { Clock } from './Clock';

const MINUTE = 60_000;

/** Plays from 0 to ten minutes, and lets `performance.now()` go on by itself where no timer of the page runs. */
function play(speed: number) {
  stopTimers();
  // Bound before the spy is set, or the mock would call itself.
  const tell = performance.now.bind(performance);
  let missed = 0;
  const now = vi.spyOn(performance, 'now').mockImplementation(() => tell() + missed);
  onTestFinished(() => now.mockRestore());
  const onEnd = vi.fn();
  const clock = new Clock(0, { onTick() {}, onEnd });
  clock.set({ speed, end: 10 * MINUTE });
  return {
    clock,
    onEnd,
    standStill(milliseconds: number) {
      missed += milliseconds;
    },
  };
}

test('a computer that sleeps for an hour goes on where it was', () => {
  const { clock, onEnd, standStill } = play(4);
  vi.advanceTimersByTime(MINUTE);
  standStill(60 * MINUTE);
  // The hour exceeds the longest standstill and counts as nothing; at speed 4 it would have passed
  // the end.
  expect(clock.time).toBe(4 * MINUTE);
  vi.advanceTimersByTime(MINUTE);
  // Only roughly 8, since the tick interval that ends the sleep is lost with it.
  expect(clock.time / MINUTE).toBeCloseTo(8, 1);
  expect(onEnd).not.toHaveBeenCalled();
});

test('in a background tab, whose timers run once a second, the time keeps its speed', () => {
  const { clock, standStill } = play(1);
  for (let second = 0; second < 300; second++) {
    // With the tick below, each turn takes exactly 1000 ms.
    standStill(1000 - RECORDED.timeUpdateInterval);
    vi.advanceTimersByTime(RECORDED.timeUpdateInterval);
  }
  expect(clock.time).toBe(5 * MINUTE);
});
