/*
 * Checks what the user sees while the recorder is still delivering the frames of a search. The
 * demo web service is made to report that only some frames are there, and to stop, stand still or
 * send no picture. The player then has to show that it is loading, and go on once the answers are
 * released. A pause in between has to outlast status answers that arrive late.
 */
import { expect, onTestFinished, test } from 'vitest';
import { container, held, startSearching } from '../../../../../test/browser/startSearching';
import * as KZWEB2 from '../../../api-v2';
import { publish, subscribe } from '../../core/bus';
import { playState } from '../../core/types';

const { urls } = KZWEB2;

test('a search that runs into frames which have yet to come waits for them, and plays on to its end', async () => {
  const { demo, after, last, search, restAt } = await startSearching();
  const text = () => last('updatePlayStateDisplay')?.[0];
  // Milliseconds since the start of the search, or NaN as long as no time was told.
  const time = () => Number(last('searchTimeUpdated')?.[0]) - +after(0);
  const status = { status: 0, frames: { retrieved: 50, total: 100 } };
  await demo.answer(urls.searchStatus, { body: { success: true, status } });
  search();
  await restAt(0);
  publish('changePlayState', playState.play);
  await expect.poll(text).toBe('1x');
  const timeWithMs = after(60).toISOString();
  // Some web services stop there, and others only stand.
  for (const [path, answer] of [
    [urls.speed, { body: '0' }],
    [urls.time, { body: { timeWithMs } }],
  ] as const) {
    // Each answer stays in force until its release, so the search has to notice the standstill and
    // also recover from it without a press.
    await demo.answer(path, answer);
    await expect.poll(text).toBe('Loading…');
    await demo.release(path);
    await expect.poll(text).toBe('1x');
  }
  await demo.release(urls.searchStatus);
  publish('changeSearchSpeed', 6400);
  await expect.poll(text).toBe('At END');
  // Ten minutes, the whole length of the search. It must not take the place where it waited for
  // its end.
  await expect.poll(time).toBe(600_000);
});

test('whoever pauses a search that waits for its frames is told that it is paused', async () => {
  const { demo, last, search, restAt } = await startSearching();
  const text = () => last('updatePlayStateDisplay')?.[0];
  // Waits until so many more questions about the status have gone out, counted from the call on.
  const asksOn = async (times: number) => {
    const count = async () => (await demo.requests(urls.searchStatus)).length;
    const before = await count();
    await expect.poll(count).toBeGreaterThanOrEqual(before + times);
  };
  const status = { status: 0, frames: { retrieved: 50, total: 100 } };
  await demo.answer(urls.searchStatus, { body: { success: true, status } });
  await demo.answer(urls.speed, { body: '0' });
  search();
  await restAt(0);
  publish('changePlayState', playState.play);
  await expect.poll(text).toBe('Loading…');

  // Inside this test the name hides the imported function, which the next test calls.
  const held = { path: urls.searchStatus, method: 'GET' };
  await demo.hold(held);
  await asksOn(2); // one of them is asked in any case
  publish('changePlayState', playState.pause);
  await expect.poll(text).toBe('Paused');
  await demo.release(held);
  // One more question after the release gives the answers that were held back time to do harm,
  // before the text is read again.
  await asksOn(1);
  expect(text()).toBe('Paused');
});

test('a search that rests before its first frames are there shows them once they have come', async () => {
  const { demo, search } = await startSearching();
  // Ends the subscription with the test, or it would go on answering in later ones.
  const life = new AbortController();
  onTestFinished(() => life.abort());
  // Answers for the controls of the page, which the test does without, when the player asks for
  // quality and size.
  const answer = () => {
    publish('rangeSelectorValue', 'quality', 7);
    publish('rangeSelectorValue', 'size', 50);
  };
  subscribe('getRangeSelectorValue', answer, life.signal);
  const status = { status: 0, frames: { retrieved: 0, total: 100 } };
  await demo.answer(urls.searchStatus, { body: { success: true, status } });
  // An answer without content: there is no picture yet.
  await demo.answer(urls.video, { status: 204 });
  search();
  await expect.poll(held).toHaveLength(2);
  for (const panel of [0, 1]) publish('showPanel', panel, 301, 401, 0, 0);
  await expect.poll(() => container.textContent).toContain('acquiring video...');
  // Pictures can be had before the status tells of them, so that asking again on that news
  // succeeds.
  await demo.release(urls.video);
  await demo.release(urls.searchStatus);
  await expect.poll(() => container.querySelectorAll('.hasVideo')).toHaveLength(2);
  expect(container.textContent).not.toContain('acquiring video...');
});
