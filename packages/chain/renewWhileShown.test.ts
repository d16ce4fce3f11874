/*
 * Runs renewWhileShown on a stopped clock and counts how often it asks for its lists. They come
 * from a function, so a test can change what is known between two looks. Where the returned
 * function is called straight away, just the look at the opening is tested, otherwise also those
 * every five seconds.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { stopClock } from '../../test/browser/stopClock';
import { Listing } from './Listing';
import { renewWhileShown } from './renewWhileShown';

test('a list is renewed when something opens that shows it, and each time that it has grown old there', async () => {
  stopClock();
  const listing = new Listing<string>((item) => item);
  let isKnown = true;
  const renew = vi.fn(async () => true);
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
  // Looks come every 5 seconds from the opening. The one at 70 finds the list old, and the spells
  // end at 139, just before the next could.
  expect(await countIn(69, 6, 64)).toEqual([0, 1, 0]);

  listing.take(['gate', 'yard']); // somebody else has asked
  // Taken at 139 seconds, the list is old at 209, so the look at 210 asks and not the one at 140.
  expect(await countIn(65, 10)).toEqual([0, 1]);

  isKnown = false;
  expect(await countIn(300)).toEqual([0]);
  isKnown = true;
  expect(await countIn(5)).toEqual([1]);
  for (const stop of stops) stop();
  expect([...(await countIn(600)), vi.getTimerCount()]).toEqual([0, 0]);
});

test('on a slow network, a list that is being asked for is not asked for again by the next page', async () => {
  stopClock();
  const answers: (() => void)[] = [];
  const renew = vi.fn(() => new Promise<boolean>((resolve) => answers.push(() => resolve(true))));
  const listing = new Listing<string>((item) => item);
  const open = () => {
    vi.advanceTimersByTime(60_000);
    renewWhileShown(() => [{ listing, renew }])();
    return renew.mock.calls.length;
  };
  expect([open(), open()]).toEqual([1, 1]);
  answers[0]?.();
  await vi.advanceTimersByTimeAsync(0);
  expect(open()).toBe(2);
});

// Renewals of the quick list are counted. One of 20 seconds on the other list is about 4 looks,
// and 36 looks of rest follow: 4 in ten minutes. After 100 seconds, the rest is cut to 300.
// Without rest, one every 70 seconds makes 9.
test.each([
  { road: 'a narrow road', seconds: 20, times: 4 },
  { road: 'a very narrow road', seconds: 100, times: 4 },
  { road: 'a quick road', seconds: 0.5, times: 9 },
  { road: 'the way to a silent recorder', seconds: 20, isAnswered: false, times: 9 },
  { road: 'a road on which the device has slept', seconds: 0.5, sleep: 8 * 3_600_000, times: 10 },
])('over $road, renewals leave most of the time to others', async (row) => {
  const { seconds, isAnswered = true, sleep = 0, times } = row;
  vi.useFakeTimers(); // also the date, which alone goes on through sleep
  onTestFinished(() => void vi.useRealTimers());
  const createList = (delay: number, hasCome: boolean) => ({
    listing: new Listing<string>((item) => item),
    // An answer that is the same as the last one is told to nobody, nor to the listing.
    renew: vi.fn(async () => {
      await new Promise((resolve) => setTimeout(resolve, delay * 1000));
      return hasCome;
    }),
  });
  const lists = [createList(0.1, true), createList(seconds, isAnswered)];
  const stop = renewWhileShown(() => lists);
  await vi.advanceTimersByTimeAsync(200);
  // The date leaps while the slower answer is under way. By the date, that renewal would have
  // taken eight hours and earned the longest rest. By looks it took none, and the quick list is
  // old at once, hence the tenth renewal.
  vi.setSystemTime(Date.now() + sleep);
  await vi.advanceTimersByTimeAsync(600_000);
  stop();
  expect(lists[0]?.renew).toHaveBeenCalledTimes(times);
});

test('hundreds of lists are asked for in several tasks, and each of them once, whatever opens meanwhile', async () => {
  stopClock();
  const renewals = Array.from({ length: 200 }, () => vi.fn(async () => true));
  const lists = renewals.map((renew) => ({ listing: new Listing<string>((item) => item), renew }));
  const countAsked = () => renewals.map((renew) => renew.mock.calls.length).filter(Boolean).length;
  renewWhileShown(() => lists)();
  renewWhileShown(() => lists)();
  // Each opening asks for 20 at once. The others follow in later tasks, which go on though both
  // have been closed.
  expect(countAsked()).toBeLessThan(50);
  await vi.advanceTimersByTimeAsync(100);
  expect(renewals.map((renew) => renew.mock.calls.length)).toEqual(Array(200).fill(1));
});

test('of hundreds of lists, those that are gone before their turn comes are not asked for', async () => {
  stopClock();
  const renew = vi.fn(async () => true);
  let lists = Array.from({ length: 200 }, () => ({ listing: new Listing<string>((item) => item), renew }));
  renewWhileShown(() => lists)();
  const asked = renew.mock.calls.length;
  // The next task calls the function again and finds nothing to ask for.
  lists = [];
  await vi.advanceTimersByTimeAsync(100);
  expect(renew).toHaveBeenCalledTimes(asked);
});
