/*
 * Plays the waits of getBackoffDelay through on a mocked clock, feeding each result back in as the
 * last one until there is none.
 */
import { expect, test, vi } from 'vitest';
import { getBackoffDelay } from './loadEventPicture';

test('a picture that isn’t there yet is asked for ever less often, and once more when the time is over', () => {
  let now = 1_000_000;
  vi.spyOn(Date, 'now').mockImplementation(() => now);
  const deadline = now + 120_000;
  const delays: number[] = [];
  for (;;) {
    const delay = getBackoffDelay(delays.at(-1), deadline);
    if (delay === undefined) break;
    delays.push(delay);
    now += delay;
  }
  vi.restoreAllMocks();
  // Doubling would give 16 after 8, but the cap makes it 15; 15 + 7 * 15 seconds fill the 120
  // exactly.
  expect(delays).toEqual([1, 2, 4, 8, 15, 15, 15, 15, 15, 15, 15].map((seconds) => seconds * 1000));
  expect(now).toBe(deadline);
});
