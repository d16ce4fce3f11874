import { expect, test, vi } from 'vitest';
import { stopClock } from '../../test/browser/stopClock';
import { Listing } from './Listing';
import { renewWhileShown } from './renewWhileShown';

test('a list is renewed when something opens that shows it, and each time that it has grown old there', () => {
  stopClock();
  const listing = new Listing<string>((item) => item);
  let isKnown = true;
  const renew = vi.fn();
  const show = () => renewWhileShown(() => (isKnown ? [{ listing, renew }] : []));
  const countIn = (seconds: number) => {
    renew.mockClear();
    vi.advanceTimersByTime(seconds * 1000);
    return renew.mock.calls.length;
  };
  listing.take(['gate']);
  vi.advanceTimersByTime(1500);
  const stops = [show(), show()];
  expect(renew).toHaveBeenCalledTimes(1);
  expect([countIn(69), countIn(6), countIn(64)]).toEqual([0, 1, 0]);

  listing.take(['gate', 'yard']); // somebody else has asked
  expect([countIn(65), countIn(10)]).toEqual([0, 1]);

  isKnown = false;
  expect(countIn(300)).toBe(0);
  isKnown = true;
  expect(countIn(5)).toBe(1);
  for (const stop of stops) stop();
  expect([countIn(600), vi.getTimerCount()]).toEqual([0, 0]);
});
