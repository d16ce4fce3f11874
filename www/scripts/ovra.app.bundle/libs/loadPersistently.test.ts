/*
 * Two loads share one failing function under a stopped clock, which shows that aborting one ends
 * its attempts and its timer while the other goes on.
 */
import { expect, test, vi } from 'vitest';
import { stopClock } from '../../../../test/browser/stopClock';
import { loadPersistently } from './loadPersistently';
import { UxConstants } from './UxConstants';

const { medium } = UxConstants.interval;

test('what cannot be loaded is tried again until it is there, or nobody wants it any more', async () => {
  stopClock();
  const load = vi.fn<() => Promise<string>>().mockRejectedValue(new TypeError('There is no network.'));
  const ending = new AbortController();
  const wanted = loadPersistently(load, new AbortController().signal);
  const givenUp = loadPersistently(load, ending.signal);
  await vi.advanceTimersByTimeAsync(medium);
  // Two first attempts, and one more for each after the interval.
  expect(load).toHaveBeenCalledTimes(4);

  ending.abort();
  await expect(givenUp).rejects.toThrow();
  load.mockResolvedValue('code');
  await vi.advanceTimersByTimeAsync(medium);
  expect(await wanted).toBe('code');
  // Only the load that is still wanted has tried again, hence 4 + 1.
  expect(load).toHaveBeenCalledTimes(5);
  expect(vi.getTimerCount()).toBe(0);
});
