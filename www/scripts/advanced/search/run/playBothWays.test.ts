/*
 * Drives the player through the events of its page against a demo web service, and checks that
 * what was searched behaves as one piece in both directions. Playing or stepping back opens
 * another search on the web service, which the user must not notice except for a short wait. The
 * tests therefore watch the time and text displayed on one side, and the speeds sent and sessions
 * left open on the other. Most of them wait until the search rests at a known second before the
 * next press, since a press that comes earlier is a case of its own.
 */
import { expect, onTestFinished, test } from 'vitest';
import { hurryUntil, recorded, startSearching } from '../../../../../test/browser/startSearching';
import * as KZWEB2 from '../../../api-v2';
import { record } from '../../address/testing/record';
import { publish } from '../../core/bus';
import { playState, searchMode } from '../../core/types';
import { state } from '../../state/state';

const { urls } = KZWEB2;

test('a search rests at its start, plays both ways, steps and seeks, and tells where it is', async () => {
  const { demo, after, last, search, restAt, listSpeeds } = await startSearching();
  search();
  await restAt(0);
  // Two cameras are shown in a layout of four panels, the first that has room for them.
  expect(state.currentPanelItems.layout.length).toBe(4);

  // The second wish follows at once, so 100 is never sent for the first. The list of speeds below
  // goes from 0 straight to -100.
  publish('changePlayState', playState.play);
  publish('changeSearchSpeed', -100);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['At START']);
  // Having come to the start backwards, playing again goes forwards at 100.
  publish('changePlayState', playState.play);
  await expect.poll(() => Number(last('searchTimeUpdated')?.[0])).toBeGreaterThan(+after(0));
  publish('changePlayState', playState.pause);

  publish('setSearchPosition', after(60), false);
  await restAt(60);
  const fetched = record('loadFramePanel');
  // Nine presses in a row without a pause make a single step of ten frames. That is 0.667 seconds,
  // and one picture loaded for each of the two panels.
  for (let press = 0; press < 9; press++) publish('stepSearch', '+10');
  await restAt(60.667);
  expect(fetched).toEqual([
    ['loadFramePanel', 0],
    ['loadFramePanel', 1],
  ]);
  expect(await listSpeeds()).toEqual(['0', '-100', '0', '100', '0']);
  expect(await demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

test('a closer or wider look stays at the moment that the user has found, also where they press twice', async () => {
  const { demo, after, search, restAt } = await startSearching();
  search();
  await restAt(0);
  publish('setSearchPosition', after(400), false);
  await restAt(400);
  // With the metadata held back, the second press comes before the first has an answer.
  await demo.hold(urls.metadata);
  publish('zoomSearch', false);
  publish('zoomSearch', true);
  await demo.release(urls.metadata);
  // The new start has to be awaited before the position is checked, because the search before
  // rested at 400 as well.
  await expect.poll(() => state.searched?.start).toEqual(after(-150));
  await restAt(400);

  publish('setSearchPosition', after(0), false);
  await restAt(0);
  publish('zoomSearch', true); // would leave that out in the middle
  // The span begins 45 seconds before the moment that was found, so that moment is still inside.
  await expect.poll(() => state.searched?.start).toEqual(after(-45));
  await restAt(0);
});

test('another search goes on at the moment that was found, unless it lacks that, or asks for a start of its own', async () => {
  const { server, cameras, after, last, search, restAt } = await startSearching();
  const [first, second] = [cameras.slice(0, 1), cameras.slice(1, 2)];
  // The last argument is what sets this apart from a search that begins anew: it asks to go on
  // from the search before.
  const goOn = (searched: KZWEB2.Camera[], from: number, to: number) =>
    publish('retrieveSearchMetadata', server, searched, [], after(from), after(to), false, true);
  goOn(first, 0, 600);
  await restAt(0);
  goOn(second, 30, 600); // nobody has moved it yet
  await restAt(30);
  publish('changePlayState', playState.play);
  await expect.poll(() => Number(last('searchTimeUpdated')?.[0])).toBeGreaterThan(+after(30));
  publish('changePlayState', playState.pause);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['Paused']);
  goOn(first, 0, 600);
  await expect.poll(() => state.searched?.cameras).toEqual(first);
  // The first search begins at 0 again, but the user has played past 30 in the one before, and
  // that moment counts.
  expect(Number(last('searchTimeUpdated')?.[0])).toBeGreaterThan(+after(30));

  publish('setSearchPosition', after(400), false);
  await restAt(400);
  publish('shiftSearch', 'shiftLeft');
  // The shifted span doesn't reach 400, so the search rests at its own start. The moment isn't
  // forgotten, though: shifting back finds it again.
  await restAt(-300);
  publish('shiftSearch', 'shiftRight');
  await restAt(400);
  search(first);
  goOn(second, -60, 600); // what is awaited hands on where it was to begin
  // Not -60, although the second search begins there: the one it replaces was to begin at 0.
  await restAt(0);
});

test('a camera that has nothing at the moment, or was watched to its end, leaves the next one its place', async () => {
  const { demo, server, cameras, after, last, restAt } = await startSearching();
  const goOn = (index: number) =>
    publish(
      'retrieveSearchMetadata',
      server,
      cameras.slice(index, index + 1),
      [],
      after(0),
      after(600),
      false,
      true,
    );
  goOn(0);
  await restAt(0);
  publish('setSearchPosition', after(100), false);
  await restAt(100);
  await demo.answer(urls.time, { body: after(500).toISOString() }); // that of its first frame
  goOn(1);
  // The second camera has nothing at 100 and stands at its first frame. The user didn't choose
  // that place, so the first camera is found at 100 again.
  await restAt(500);
  await demo.release(urls.time);
  goOn(0);
  await restAt(100);

  publish('changeSearchSpeed', 6400);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['At END']);
  publish('changePlayState', playState.play); // there is no more
  // Pressing play at the end falls back to a pause.
  await expect.poll(() => state.playState).toBe(playState.pause);
  goOn(1);
  await restAt(100); // where they have begun to play
});

test('from any moment, what was searched plays and steps back to its start, and on to its end, as one search', async () => {
  const { demo, after, last, search, restAt } = await startSearching();
  search();
  await restAt(0);
  publish('setSearchPosition', after(300), false);
  await restAt(300);
  publish('stepSearch', '-1');
  // One frame back, about a fifteenth of a second.
  await restAt(299.934);
  publish('setSearchPosition', after(300), false);
  await restAt(300);

  // Recording starts here, after the seeks, so it holds only what playing both ways brings about.
  const ended = record('searchDestroyed', 'displayNoVideo');
  const heard = record('playStateChange');
  const text = () => last('updatePlayStateDisplay')?.[0];
  const time = () => (Number(last('searchTimeUpdated')?.[0]) - +after(0)) / 1000;
  publish('slowDownSearch', -1);
  await expect.poll(text).toBe('-1x');
  await expect.poll(time).toBeLessThan(300);
  // A way back from 300 at normal speed is a search of two minutes, from 180 on. A time above 290
  // shows that playing begins at its last frame and not at its first.
  expect(time()).toBeGreaterThan(290);
  publish('changeSearchSpeed', -6400);
  await expect.poll(text).toBe('At START');
  await expect.poll(time).toBe(0);
  // The way from 300 to the start takes more than one search on the web service, yet playing is
  // announced once and so is the pause.
  expect(heard.map(([, state]) => state)).toEqual(['play', 'pause']);

  publish('changeSearchSpeed', 6400);
  await expect.poll(text).toBe('At END');
  await expect.poll(time).toBe(600);
  expect(heard.map(([, state]) => state)).toEqual(['play', 'pause', 'play', 'pause']);
  // Changing from one of these searches to the next must not be announced as an end, nor blank a
  // panel.
  expect(ended).toEqual([]);
  // Each one that was left behind has been ended.
  await expect.poll(() => demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

test('a step back from a gap leads to the last frame before it, and beyond the last recording there is no search', async () => {
  const { demo, server, cameras, after, last, search, restAt } = await startSearching();
  const between = (start: number, end: number) => ({ start: +after(start), end: +after(end), flags: 0 });
  // Nothing was recorded from 120 to 240 and after 500, while the search runs to 600.
  await demo.setRecordings(server.id, { camera: 1 }, [between(0, 120), between(240, 500)]);
  search(cameras.slice(0, 1));
  await restAt(0);
  publish('setSearchPosition', after(180), false);
  await restAt(180);
  publish('stepSearch', '-1');
  // For an edge at 180, findBeyond takes the end of the recording at 120 as the latest time. The
  // last frame before that is at 119.934.
  await restAt(119.934);
  publish('setSearchPosition', after(550), false);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['No Search']);
  // The metadata stays open, since the user can still go back to a time that has recordings.
  await expect.poll(() => demo.openSearches()).toEqual({ metadata: 1, search: 0, thumbnails: 0 });
});

// The count in left is that of searches open in the end: the one from before, or none where the
// player gives way to thumbnails. Those have no time to compare.
test.each([
  { deed: 'pauses', go: () => publish('changePlayState', playState.pause), time: 300, left: 1 },
  { deed: 'plays on', go: () => publish('slowDownSearch', 1), time: 300, left: 1 },
  { deed: 'goes elsewhere', go: () => publish('setSearchPosition', recorded.start, false), time: 0, left: 1 },
  { deed: 'looks at thumbnails', go: () => publish('searchModeChange', searchMode.thumbnail), left: 0 },
])(
  'who $deed while the way back is still being opened leaves nothing open of that',
  async ({ go, time, left }) => {
    const { demo, after, last, search, restAt, listEnded } = await startSearching();
    // One of the cases leaves the player, and the next ones need it back.
    onTestFinished(() => publish('searchModeChange', searchMode.timeline));
    search();
    await restAt(0);
    publish('setSearchPosition', after(300), false);
    await restAt(300);
    const ended = (await listEnded()).length;
    await demo.seizeOne(urls.search);
    publish('slowDownSearch', -1);
    // The search that rests at 300 and the way back, which the web service has opened but not yet
    // answered for.
    await expect.poll(async () => (await demo.openSearches()).search).toBe(2);
    expect(last('updatePlayStateDisplay')).toEqual(['Loading…']);
    go();
    await demo.release(urls.search);
    // An end has to be seen before the count is compared, so that it is the late search that has
    // gone.
    await expect.poll(async () => (await listEnded()).length).toBeGreaterThan(ended);
    await expect.poll(async () => (await demo.openSearches()).search).toBe(left);
    if (time !== undefined) {
      await expect.poll(() => +(last('searchTimeUpdated')?.[0] ?? 0)).toBeGreaterThanOrEqual(+after(time));
    }
  },
);

test('where the way back is refused at first, the search goes on there by itself', async () => {
  const { demo, after, last, search, restAt } = await startSearching();
  search();
  await restAt(0);
  publish('setSearchPosition', after(300), false);
  await restAt(300);
  // Only one request is refused. The next attempt has to come from the player, as nobody presses
  // again.
  await demo.answerOne(urls.search, { status: 500 });
  publish('slowDownSearch', -1);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['Connecting…']);
  await expect.poll(hurryUntil(() => last('updatePlayStateDisplay')?.[0])).toBe('-1x');
  await expect.poll(() => Number(last('searchTimeUpdated')?.[0])).toBeLessThan(+after(300));
  await expect.poll(() => demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

test('whoever presses "Reverse" again before a pause is confirmed goes on backwards', async () => {
  const { demo, after, last, search, restAt, listSpeeds } = await startSearching();
  search();
  await restAt(0);
  publish('setSearchPosition', after(60), false);
  await restAt(60);
  publish('slowDownSearch', -1);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['-1x']);
  // Speeds sent so far, so that the comparison below sees only what this pause and this press have
  // caused.
  const count = (await listSpeeds()).length;
  await demo.hold({ path: urls.speed });
  publish('changePlayState', playState.pause);
  // The pause has been sent but not confirmed, which is the moment at which the second press must
  // count.
  await expect.poll(listSpeeds).toHaveLength(count + 1);
  publish('slowDownSearch', -1);
  await demo.release({ path: urls.speed });
  // The pause is still carried out first, and the speed back follows it.
  await expect.poll(async () => (await listSpeeds()).slice(count)).toEqual(['0', '-100']);
  expect(state.playState).toBe(playState.play);
});

test('a host page that names no direction changes the speed at which the search plays, and wakes none that rests', async () => {
  const { last, search, restAt, listSpeeds } = await startSearching();
  search();
  await restAt(0);
  // While the search rests, neither a change without a direction nor a speed that is no number may
  // start it.
  publish('speedUpSearch');
  publish('changeSearchSpeed', Number.NaN);
  await restAt(0);
  publish('changeSearchSpeed', 100);
  // Now that it plays forwards, the same event without a direction doubles the speed, and its
  // counterpart halves it again.
  publish('speedUpSearch');
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['2x']);
  publish('slowDownSearch');
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['1x']);
  expect((await listSpeeds()).slice(-2)).toEqual(['200', '100']);
});

test('from the end on there is nothing to play, but still the last frame to look at', async () => {
  const { server, cameras, after, restAt } = await startSearching();
  publish('retrieveSearchMetadata', server, cameras.slice(0, 2), [], after(0), after(60), false);
  await restAt(0);
  const shown = record('displayMetadataFrame', 'displayNoVideo');
  // Exactly the end of the search, from where findBeyond has nothing more to give.
  publish('setSearchPosition', after(60), false);
  const forBothPanels = Array(2).fill('displayMetadataFrame');
  const listShown = () => shown.map(([name]) => name);
  // Checked without waiting: both panels are asked to show a frame while the position is being
  // published, before the web service can answer.
  expect(listShown()).toEqual(forBothPanels);
  // The same two again, and no displayNoVideo among them, so the last frame stays in view.
  await expect.poll(listShown).toEqual([...forBothPanels, ...forBothPanels]); // the search has found nothing
});
