/*
 * Checks that `askSearch` takes no time from an answer that arrives late. Two questions are asked,
 * the answer to the first is held back, and it is released only once the second has been taken. In
 * one case both concern the same search, so the time of asking must rule the late one out; in the
 * other, the search noted for its script must.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startDemo } from '../../../../test/browser/demo';
import { urls } from '../../api-v2/head/urls';
import '../kzweb';
import { askSearch } from './playback';

test.each([
  { late: 'an older answer', first: 'shown' },
  { late: 'an answer about the search before', first: 'left' },
])('the time of a search never becomes that of $late', async ({ first }) => {
  const demo = await startDemo();
  kzweb.setXSS(demo.url);
  const times = [1, 2].map((second) => ({ body: `2024-01-01T00:00:0${second}Z` }));
  await demo.answer(urls.time, ...times);
  await demo.seizeOne(urls.time);
  const take = vi.fn<(time: Date) => void>();
  for (const [index, search] of [first, 'shown'].entries()) {
    window.search = search;
    askSearch(search, take);
    await expect.poll(() => demo.requests(urls.time)).toHaveLength(index + 1);
  }
  await expect.poll(() => take.mock.calls).toHaveLength(1);
  // A dropped answer calls nothing that `take` could show. Spying only now, after the second
  // answer, makes the one awaited call that of the late answer, so the last check can't pass
  // before it has come.
  const late = vi.spyOn(kzweb, 'processDate');
  onTestFinished(() => late.mockRestore());
  await demo.release(urls.time);
  await expect.poll(() => late.mock.calls).toHaveLength(1);
  expect(take.mock.calls.map(([time]) => time.getUTCSeconds())).toEqual([2]);
});
