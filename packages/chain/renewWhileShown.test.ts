import { expect, onTestFinished, test, vi } from 'vitest';
import { stopClock } from '../../test/browser/stopClock';
import { Listing } from './Listing';
import { renewWhileShown } from './renewWhileShown';

test('a list is renewed when something opens that shows it, and each time that it has grown old there', async () => {
  stopClock();
  const listing = new Listing<string>((item) => item);
  let isKnown = true;
  const renew = vi.fn(async () => {});
  const show = () => renewWhileShown(() => (isKnown ? [{ listing, renew }] : []));
  const countIn = async (...spells: number[]) => {
    const counts: number[] = [];
    for (const seconds of spells) {
      renew.mockClear();
      await vi.advanceTimersByTimeAsync(seconds * 1000);
      counts.push(renew.mock.calls.length);
    }
    return counts;
  };
  listing.take(['gate']);
  vi.advanceTimersByTime(1500);
  const stops = [show(), show()];
  expect(renew).toHaveBeenCalledTimes(1);
  expect(await countIn(69, 6, 64)).toEqual([0, 1, 0]);

  listing.take(['gate', 'yard']); // somebody else has asked
  expect(await countIn(65, 10)).toEqual([0, 1]);

  isKnown = false;
  expect(await countIn(300)).toEqual([0]);
  isKnown = true;
  expect(await countIn(5)).toEqual([1]);
  for (const stop of stops) stop();
  expect([...(await countIn(600)), vi.getTimerCount()]).toEqual([0, 0]);
});

test('a slow web service is asked for two lists at a time, and for none that has left the screen meanwhile', async () => {
  const answers: (() => void)[] = [];
  const renew = () => new Promise<void>((resolve) => answers.push(resolve));
  const lists = Array.from({ length: 4 }, () => ({ listing: new Listing<string>((item) => item), renew }));
  const stop = renewWhileShown(() => lists);
  expect(answers).toHaveLength(2);
  answers[0]?.();
  await expect.poll(() => answers.length).toBe(3);
  stop();
  for (const answer of answers) answer();
  const next = vi.fn(async () => {});
  onTestFinished(renewWhileShown(() => [{ listing: new Listing<string>((item) => item), renew: next }]));
  await expect.poll(() => next.mock.calls.length).toBe(1);
  expect(answers).toHaveLength(3);
});
