/*
 * Holds back the answers on one path so that requests pile up, aborts them all, and counts what
 * was sent once a later request has its answer.
 */
import { expect, test } from 'vitest';
import { recordedMinutes, startDepot } from '../../../../../test/browser/depot';
import { urls } from '../../../api-v2/head/urls';
import { openMetadata, openSearch } from './createNvrSearch';

test.each([
  { what: 'searches', open: openSearch, path: urls.search },
  { what: 'timelines', open: openMetadata, path: urls.metadata },
])('of many $what, those that are given up before their turn are never sent', async ({ open, path }) => {
  const { demo, fetchCamera } = await startDepot();
  const camera = await fetchCamera('mainGate');
  const [start, end] = recordedMinutes(5);
  await demo.hold(path);
  const countSent = async () => (await demo.requests(path)).length;
  const ask = () => {
    const ending = new AbortController();
    return { ending, found: open([camera], start, end, ending.signal) };
  };
  const former = Array.from({ length: 8 }, ask);
  // Three wait for their held answers, the other five for a turn. Aborting sooner could leave
  // fewer sent.
  await expect.poll(countSent).toBe(3);
  for (const { ending } of former) ending.abort();
  const { found } = ask();
  await demo.release(path);
  // Given-up requests may reject, which must not fail the test.
  await Promise.allSettled(former.map((each) => each.found));
  await expect(found).resolves.toBeDefined();
  // Three from before the abort and the later one; with the five it would be 9.
  expect(await countSent()).toBe(4);
});
