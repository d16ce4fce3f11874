/*
 * Holds back answers of a demo web service while the user goes on pressing, and checks that an
 * answer which comes too late neither wins over newer wishes nor leaves a session open. The tests
 * withhold a path, publish the events that the user's presses would cause, release the path, and
 * then look at the display, the requests and the sessions that were ended. Each waits until the
 * withheld request has arrived before it goes on, as the order of events is what is being tested.
 */
import { expect, test } from 'vitest';
import { answerOf } from '../../../../../test/browser/answerOf';
import { held, recorded, startSearching } from '../../../../../test/browser/startSearching';
import * as KZWEB2 from '../../../api-v2';
import { record } from '../../address/testing/record';
import { publish } from '../../core/bus';
import { playState } from '../../core/types';
import { logOut } from '../../systems/logOut';

const { urls } = KZWEB2;

// Where the search itself is late, its metadata is there already, so two sessions have to end
// instead of one.
test.each([
  { kind: 'metadata', path: urls.metadata, name: 'searchMetadataRetrieved', ended: 1 },
  { kind: 'search', path: urls.search, name: 'searchCreated', ended: 2 },
] as const)(
  'a $kind that is answered late is ended, and nobody hears of it',
  async ({ kind, path, name, ended }) => {
    const { demo, cameras, seen, search, restAt, listEnded } = await startSearching();
    await demo.seizeOne(path);
    search(cameras.slice(0, 3));
    // The web service has opened the session by now, though its answer is still withheld. So there
    // is something to be ended later.
    await expect.poll(async () => (await demo.openSearches())[kind]).toBe(1);
    search(cameras.slice(0, 1));
    await restAt(0);
    await demo.release(path);

    await expect.poll(listEnded).toHaveLength(ended);
    expect(await demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
    // Only the second search may be announced.
    expect(seen.filter(([of]) => of === name)).toHaveLength(1);
  },
);

test('of many searches in quick succession, those that are given up before their turn are never sent', async () => {
  const { demo, server, cameras, search, restAt } = await startSearching();
  await demo.hold(urls.metadata);
  // These three go out at once although none is answered. Further ones have to wait.
  for (const sent of [1, 2, 3]) {
    search();
    await expect.poll(async () => (await demo.requests(urls.metadata)).length).toBe(sent);
  }
  for (const pressed of [3, 4, 5]) {
    search(cameras.slice(0, pressed));
    await answerOf((callback) => server.getCameras(callback)); // by now it stands in the line
  }
  // This replaces the ones that wait, so three requests and this one make the four that are
  // expected below.
  search();
  await demo.release(urls.metadata);
  await restAt(0);
  const sent = (await demo.requests(urls.metadata)).filter(({ query }) =>
    query.some(([name]) => name === 'start'),
  );
  expect(sent).toHaveLength(4); // the others ask for the pictures of what was found
});

test('the last wish wins, also one from before there is a search', async () => {
  const { demo, last, search, restAt, listSpeeds } = await startSearching();
  await demo.hold(urls.search);
  search();
  await expect.poll(async () => (await demo.requests(urls.search)).length).toBe(1);
  // Both wishes come before there is a search that could play, and 2x shows that they were kept
  // for it.
  publish('changePlayState', playState.play);
  publish('changeSearchSpeed', 200);
  await demo.release(urls.search);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['2x']);

  publish('setSearchPosition', recorded.start, false);
  await restAt(0);
  await demo.hold({ path: urls.speed });
  publish('changePlayState', playState.play);
  await expect.poll(listSpeeds).toContain('100');
  publish('changePlayState', playState.pause);
  // Recording begins only after the pause was pressed, so a playStateChange in here would come
  // from the late answer to playing.
  const told = record('playStateChange', 'searchTimeUpdated');
  await demo.release({ path: urls.speed });
  await expect.poll(() => told).toHaveLength(1);
  expect(last('updatePlayStateDisplay')).toEqual(['Paused']);
  expect(told[0]?.[0]).toBe('searchTimeUpdated');
  expect((await listSpeeds()).slice(-2)).toEqual(['100', '0']);
});

test('who plays on from another time while the next search is awaited finds that playing as well', async () => {
  const { demo, cameras, after, last, search, restAt } = await startSearching();
  search();
  await restAt(0);
  await demo.hold(urls.metadata);
  search(cameras.slice(2, 3));
  publish('changePlayState', playState.play);
  publish('setSearchPosition', after(60), true);
  await demo.release(urls.metadata);
  // The new camera is awaited first, since 1x alone could also belong to the search before.
  await expect.poll(held).toEqual(cameras.slice(2, 3));
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['1x']);
});

test('with a log-out all that was searched ends first, also what is still being opened', async () => {
  const { demo, system, server, search, listEnded } = await startSearching({ recorders: ['depot'] });
  await answerOf((callback) => server.login(callback, 'admin', 'harbour'));
  // Kept from before the log-out, to be found in the list of ended sessions afterwards.
  const { sessionId } = server;
  await demo.seizeOne(urls.search);
  search();
  await expect.poll(async () => (await demo.openSearches()).search).toBe(1);
  logOut(system);
  await demo.release(urls.search);
  await expect.poll(listEnded).toHaveLength(3);
  // Index 2 is the last of three: the metadata and the search end before the login session does.
  expect((await listEnded()).indexOf(sessionId)).toBe(2);
  expect(await demo.openSearches()).toEqual({ metadata: 0, search: 0, thumbnails: 0 });
});
