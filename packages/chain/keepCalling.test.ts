/*
 * Runs `keepCalling` on real timers whose intervals fall silent after four calls, as in a
 * throttled hidden tab.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { keepCalling } from './keepCalling';
import { runLater } from './runLater';

test('calls go on in a hidden tab, where browsers hold back a timer that has repeated itself', async () => {
  onTestFinished(() => void vi.restoreAllMocks());
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const setTimer = window.setInterval.bind(window);
  const started = vi.spyOn(window, 'setInterval').mockImplementation((call, interval) => {
    let left = 4;
    return setTimer(() => left-- > 0 && typeof call === 'function' && call(), interval);
  });
  const cleared = vi.spyOn(window, 'clearInterval');

  const callback = vi.fn();
  const stop = keepCalling(callback, 5);
  // More than ten calls need at least three intervals, so one that is never replaced would fail
  // here.
  await expect.poll(() => callback.mock.calls.length).toBeGreaterThan(10);

  await new Promise<void>((resolve) => {
    callback.mockImplementation(() => {
      stop();
      runLater(resolve);
    });
  });
  // Stopping from within a call must clear the interval started last, or calls would go on.
  expect(cleared.mock.lastCall).toEqual([started.mock.results.at(-1)?.value]);
});
