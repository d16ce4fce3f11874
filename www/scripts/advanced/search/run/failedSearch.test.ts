/*
 * Has the demo recorder refuse, fail or forget a search, and checks what the user sees meanwhile
 * and where the search stands afterwards. A failure set with demo.answerOne hits one request, so
 * that the next attempt succeeds, while demo.answer sets a lasting one. demo.endSessions makes the
 * recorder forget what was open. Polls that have to sit out a new attempt go through hurryUntil.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { held, hurryUntil, startSearching } from '../../../../../test/browser/startSearching';
import * as KZWEB2 from '../../../api-v2';
import { record } from '../../address/testing/record';
import { publish } from '../../core/bus';
import { playState } from '../../core/types';
import { state } from '../../state/state';
import { checkSession } from '../../systems/keepAlive';
import { logIn } from '../../systems/logIn';

const { urls } = KZWEB2;

test('where a wider range is refused, the search stays as it is', async () => {
  const { server, cameras, after, restAt } = await startSearching();
  const week = after(7 * 86_400);
  publish('retrieveSearchMetadata', server, cameras.slice(0, 1), [], after(0), week, false);
  await restAt(0);
  // Recording starts only when the first search is at rest, so that just the zoom can add to it.
  const ended = record('searchDestroyed');
  publish('zoomSearch', false);
  // The click also waits for the message, and thus for the refusal; an earlier look at the record
  // would prove nothing.
  await page.getByRole('button', { name: 'OK' }).click();
  expect(ended).toEqual([]);
});

// The pairs in shown are arguments for slice, not camera numbers: [0, 1] is the one old camera,
// [1, 3] the two new ones. Without metadata the old search stays in view at second 60; once the
// metadata is there, the new cameras are shown from second 0, even though their search has failed.
test.each([
  { what: 'metadata', path: urls.metadata, shown: [0, 1], time: 60 },
  { what: 'search', path: urls.search, shown: [1, 3], time: 0 },
])(
  'where the $what fails, the panels show cameras $shown from second $time on, and the search comes by itself',
  async ({ path, shown, time }) => {
    const { demo, cameras, after, last, search, restAt } = await startSearching();
    search(cameras.slice(0, 1));
    await restAt(0);
    publish('setSearchPosition', after(60), false);
    await restAt(60);
    // Set only now, since the first search would otherwise use up the one failure.
    await demo.answerOne(path, { status: 500 });
    const unseen = record('displayNoVideo');
    search(cameras.slice(1, 3));
    await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['Connecting…']);
    expect(last('searchTimeUpdated')?.[0]).toEqual(after(time));
    expect(held()).toEqual(cameras.slice(...shown));
    await expect.poll(hurryUntil(() => last('updatePlayStateDisplay')?.[0])).toBe('Paused');
    // Both cases end alike: the new cameras, at the start of the range.
    expect([held(), last('searchTimeUpdated')?.[0]]).toEqual([cameras.slice(1, 3), after(0)]);
    expect(unseen).toEqual([]);
  },
);

test('a speed is asked for again, and where it is refused for good, everybody hears that the old one stands', async () => {
  const { demo, last, search } = await startSearching();
  await demo.answerOne(`${urls.speed}/100`, { status: 500 });
  search();
  publish('changePlayState', playState.play);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['1x']);
  // Unlike the single 500 above, which is followed by another attempt, a 400 is final.
  await demo.answer(`${urls.speed}/200`, { status: 400 });
  const told = record('searchSpeedChanged');
  publish('speedUpSearch', 1);
  // The new speed is announced before the recorder has agreed, so its refusal has to be announced
  // too, by naming the old speed again.
  await expect.poll(() => told.map(([, speed]) => speed)).toEqual([200, 100]);
  expect(last('updatePlayStateDisplay')).toEqual(['1x']);
});

test('a speed that has failed is not asked for again once the user wants to stand still', async () => {
  const { demo, search, restAt, listSpeeds } = await startSearching();
  search();
  await restAt(0);
  await demo.answer(`${urls.speed}/100`, { status: 500 });
  publish('changePlayState', playState.play);
  await expect.poll(listSpeeds).toContain('100');
  // Pausing has to call off the attempt that is still due, or the search would start to run after
  // the step.
  publish('changePlayState', playState.pause);
  publish('stepSearch', '+1');
  // A step is a fifteenth of a second, about 0.067; ten of them make the 0.667 further down.
  await restAt(0.067);
  expect((await listSpeeds()).filter((speed) => speed === '100')).toHaveLength(1);
});

test('a search that was lost is opened anew where it stood, and goes on', async () => {
  const { demo, after, seen, last, search, restAt } = await startSearching();
  search();
  await restAt(0);
  publish('changePlayState', playState.play);
  publish('setSearchPosition', after(60), true);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['1x']);
  const stills = record('displayMetadataFrame');
  await demo.endSessions();
  await expect.poll(() => seen).toContainEqual(['updatePlayStateDisplay', 'Connecting…']);
  expect(stills).toHaveLength(2);
  // The wish to play outlasts the loss, and by it the new search knows that it has to go on.
  expect(state.playState).toBe(playState.play);
  await expect.poll(hurryUntil(() => last('updatePlayStateDisplay')?.[0])).toBe('1x');
  // Not an exact time, as the search plays on; one begun anew at the start of the range would fall
  // short of second 60.
  expect(Number(last('searchTimeUpdated')?.[0])).toBeGreaterThanOrEqual(+after(60));

  publish('changePlayState', playState.pause);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['Paused']);
  await demo.endSessions();
  // At rest, the loss comes to light with the next command, which must still take effect in the
  // new search.
  publish('slowDownSearch', -1);
  await expect.poll(hurryUntil(() => last('updatePlayStateDisplay')?.[0])).toBe('-1x');
  expect(await demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

test('a step that finds its search lost is made in the next one, also while that is awaited', async () => {
  const { demo, system, after, search, restAt } = await startSearching({ recorders: ['depot'] });
  await logIn(system, { by: 'password', username: 'admin', password: 'harbour' });
  search(system.cameras.slice(0, 2));
  await restAt(0);
  const lost = state.search;
  await demo.endSessions();
  publish('stepSearch', '+10');
  // A lost search is replaced by another object, so identity tells when the new one is there.
  await expect.poll(hurryUntil(() => state.search)).not.toBe(lost);
  await restAt(0.667);

  publish('setSearchPosition', after(60), false);
  await restAt(60);
  await demo.endSessions();
  await demo.hold(urls.metadata);
  await checkSession(system); // gets a new log-in, with which the search begins anew
  // A last request without an end is still being held, so the step below falls into the wait.
  await expect.poll(async () => (await demo.requests(urls.metadata)).at(-1)?.endedAt).toBeUndefined();
  publish('stepSearch', '+10');
  await demo.release(urls.metadata);
  await restAt(60.667);
});

test('a search that is refused because the log-in is lost begins with the next one, and only a missing right is told of', async () => {
  const { demo, system, last, search } = await startSearching({ recorders: ['depot'] });
  await logIn(system, { by: 'password', username: 'admin', password: 'harbour' });
  await demo.endSessions();
  search(system.cameras.slice(0, 2));
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['Paused']);
  // A lost log-in is mended without a word to the user; only the 403 below, which no new log-in
  // would cure, brings up a message.
  expect(page.getByRole('alertdialog').elements()).toEqual([]);

  const { searched } = state;
  await demo.answer(urls.metadata, { status: 403 });
  publish('shiftSearch', 'shiftLeft');
  await expect.element(page.getByText('You do not have permission to search.')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
  expect(last('updatePlayStateDisplay')).toEqual(['Paused']);
  // Compares identity: the refused shift must leave the very same object in place.
  expect(state.searched).toBe(searched);
});
