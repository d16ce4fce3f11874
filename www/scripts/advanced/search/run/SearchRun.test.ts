/*
 * Drives the search by messages on the bus, as its controls would, against a demo web service in a
 * real browser, and checks what the page tells in return, what `state` holds and which requests
 * went out. The parts under test are built once for the module and share `state` and the bus, so a
 * test has to leave neither a search nor a mode behind; `startSearching` sees to that. Answers
 * take their time, and so checks on them poll. To force an order, the demo service holds an answer
 * back or gives a failing one, which must be arranged before the message that leads to the
 * request.
 */
import { hurry } from '@brinmoor/chain';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { DemoOptions, LoggedRequest } from '../../../../../demo/steering';
import { answerOf, resultsOf } from '../../../../../test/browser/answerOf';
import * as KZWEB2 from '../../../api-v2';
import { record } from '../../address/testing/record';
import { publish, subscribe } from '../../core/bus';
import type { MessageName } from '../../core/messages';
import { mode, playState, searchMode } from '../../core/types';
import { isMade } from '../../items/isView';
import { PanelManager } from '../../panels/PanelManager';
import { recordedTenMinutes } from '../../panels/testing/recordedTenMinutes';
import { state } from '../../state/state';
import { cameraMoves } from '../../systems/cameraMoves';
import { checkSession } from '../../systems/keepAlive';
import { loadSystem } from '../../systems/loadSystem';
import { logIn } from '../../systems/logIn';
import { logOut } from '../../systems/logOut';
import { StateManager } from '../../systems/StateManager';
import { listsOf, readCamerasAgain } from '../../systems/systemLists';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { SearchModeToggle } from '../SearchModeToggle';
import { ThumbnailFrames } from '../ThumbnailFrames';
import { SearchRun } from './SearchRun';

const { urls } = KZWEB2;

const [container, timeline, thumbnail] = ['div', 'button', 'button'].map((name) =>
  document.createElement(name),
);
// Narrows the types as well: `map` gives an array whose length the compiler doesn't know, while
// the constructors below need real elements.
if (!container || !timeline || !thumbnail) throw new Error('There are three elements.');
document.body.append(container);
new StateManager();
new PanelManager({ container });
new SearchModeToggle({ timeline, thumbnail });
new ThumbnailFrames();
new SearchRun();

const recorded = recordedTenMinutes();

type Options = Pick<DemoOptions, 'recorders'>;

/** A system in search mode, with its cameras; what was searched of it ends with the test. */
async function startSearching(options: Options = {}) {
  // The spread comes last, so a test that names its own recorders replaces the default one instead
  // of adding to it.
  const { demo, first: system, second } = await startDemoSystems({ recorders: ['testRoom'], ...options });
  const { server } = system;
  const [cameras] = await resultsOf<[KZWEB2.Camera[]]>((callback) => server.getCameras(callback));
  // Takes fractions and negative numbers too: `after(0.067)` is 67 ms into the recording, and
  // `after(-300)` is five minutes before it.
  const after = (seconds: number) => new Date(recorded.start.getTime() + seconds * 1000);
  publish('modeChange', mode.search);
  // Registered before the test does anything of its own, so that it also runs where an expectation
  // fails. The log-out ends what is still open of the search, and the change of mode lets the next
  // test enter search mode anew.
  onTestFinished(() => {
    logOut(system);
    publish('modeChange', mode.configuration);
  });

  // Has to listen before the first search is asked for. `last` finds nothing but these five
  // messages; for any other name it gives undefined, however often that was published.
  const seen = record(
    'searchCreated',
    'searchTimeUpdated',
    'searchMetadataRetrieved',
    'thumbnailSearchCreated',
    'updatePlayStateDisplay',
  );
  // Gives the arguments of the latest message without its name, or undefined while there has been
  // none. Hence the `?.[0]` in the polls, which simply try again then.
  const last = (name: MessageName) => seen.findLast(([of]) => of === name)?.slice(1);
  const search = (searched = cameras.slice(0, 2)) =>
    publish('retrieveSearchMetadata', server, searched, [], after(0), after(600), false);
  /** Waits until the search rests somewhere, so many seconds after the start of the range. */
  const restAt = (seconds: number) =>
    expect
      .poll(() => [last('updatePlayStateDisplay')?.[0], last('searchTimeUpdated')?.[0]])
      .toEqual(['Paused', after(seconds)]);
  /** The sessions that the page has ended, in their order. */
  const listEnded = async () =>
    (await demo.requests(urls.logout)).flatMap(({ query }) => new Map(query).get('s') ?? []);
  /** The speeds that the page has asked for. */
  const listSpeeds = async () =>
    (await demo.requests())
      .filter(({ path }) => path.startsWith(`${urls.speed}/`))
      .map(({ path }) => path.slice(urls.speed.length + 1));
  return { demo, system, second, server, cameras, after, seen, last, search, restAt, listEnded, listSpeeds };
}

/** What the panels show. */
const held = () => state.currentPanelItems.items.filter((item) => item !== -1);

/** Looks at something while all that has failed is asked for at once. */
const hurryUntil =
  <Seen>(look: () => Seen) =>
  () => {
    // `expect.poll` calls this for each of its tries, so a repetition that gets scheduled between
    // two looks is hurried as well. A single call before the poll could come too early for it.
    hurry();
    return look();
  };

test('a search rests at its start, plays both ways, steps and seeks, and tells where it is', async () => {
  const { demo, after, last, search, restAt, listSpeeds } = await startSearching();
  search();
  await restAt(0);
  expect(state.currentPanelItems.layout.length).toBe(4);

  publish('changePlayState', playState.play);
  // Replaces the wish to play in the same turn, before a request for it has gone out. That is why
  // the speeds at the end begin with 0 and -100, with no 100 between them.
  publish('changeSearchSpeed', -100);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['At START']);
  publish('changePlayState', playState.play);
  await expect.poll(() => Number(last('searchTimeUpdated')?.[0])).toBeGreaterThan(+after(0));
  publish('changePlayState', playState.pause);

  publish('setSearchPosition', after(60), false);
  await restAt(60);
  // Begins after the search has come to rest at second 60, so that frames which were loaded on the
  // way there don't count.
  const fetched = record('loadFramePanel');
  // Nine presses in one turn make one step, as a wish takes the place of the one before and isn't
  // added to it. Ten frames take 0.667 seconds here, so the search rests at 60.667 and not near
  // 66, and both panels load their frame once.
  for (let press = 0; press < 9; press++) publish('stepSearch', '+10');
  await restAt(60.667);
  expect(fetched).toEqual([
    ['loadFramePanel', 0],
    ['loadFramePanel', 1],
  ]);
  expect(await listSpeeds()).toEqual(['0', '-100', '0', '100', '0']);
  // The search from the start and the one from second 60 were two sessions, and the first must
  // have been ended. The metadata session stays open on purpose, since single frames are shown by
  // it.
  expect(await demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

test('from any moment, what was searched plays and steps back to its start, and on to its end, as one search', async () => {
  const { demo, after, last, search, restAt } = await startSearching();
  search();
  await restAt(0);
  publish('setSearchPosition', after(300), false);
  await restAt(300);
  // A search on the web service begins with its first frame, so there is nothing before second 300
  // in this one. The step has to open another search that reaches back, and rests one frame
  // earlier: 300 - 0.066 = 299.934.
  publish('stepSearch', '-1');
  await restAt(299.934);
  publish('setSearchPosition', after(300), false);
  await restAt(300);

  // Going on beyond an edge puts one search in place of another without `searchDestroyed`, since
  // the user is to see one search throughout. Both lists must therefore start before the way back
  // is opened.
  const ended = record('searchDestroyed', 'displayNoVideo');
  const heard = record('playStateChange');
  const text = () => last('updatePlayStateDisplay')?.[0];
  const time = () => (Number(last('searchTimeUpdated')?.[0]) - +after(0)) / 1000;
  // The search stands, so the sign of its speed is 0 and not -1. `#changeSpeed` then takes the
  // direction times the normal speed, which makes -1x, instead of slowing anything down.
  publish('slowDownSearch', -1);
  await expect.poll(text).toBe('-1x');
  await expect.poll(time).toBeLessThan(300);
  // The way back has to begin at the edge where the user was. A search that was opened at the
  // start of the range would also be below 300, but far from 290.
  expect(time()).toBeGreaterThan(290);
  // 64 times the normal speed: the 300 seconds back take about 5 seconds, and the 600 seconds
  // forward below about 10. Both fit into the 15 seconds that the polls allow, but not by much.
  publish('changeSearchSpeed', -6400);
  await expect.poll(text, { timeout: 15_000 }).toBe('At START');
  await expect.poll(time).toBe(0);
  // One play and one pause, although the speed went from -1x to -64x in between and another search
  // took over. Listeners are to hear of a change between playing and standing, not of what happens
  // beneath it.
  expect(heard.map(([, state]) => state)).toEqual(['play', 'pause']);

  publish('changeSearchSpeed', 6400);
  await expect.poll(text, { timeout: 15_000 }).toBe('At END');
  await expect.poll(time).toBe(600);
  expect(heard.map(([, state]) => state)).toEqual(['play', 'pause', 'play', 'pause']);
  expect(ended).toEqual([]);
  await expect.poll(() => demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

test('a step back from a gap leads to the last frame before it, and beyond the last recording there is no search', async () => {
  const { demo, server, cameras, after, last, search, restAt } = await startSearching();
  const between = (start: number, end: number) => ({ start: +after(start), end: +after(end), flags: 0 });
  // Leaves a gap from second 120 to 240, and nothing from 500 on, while the range that is searched
  // still goes to 600.
  await demo.setRecordings(server.id, { camera: 1 }, [between(0, 120), between(240, 500)]);
  search(cameras.slice(0, 1));
  await restAt(0);
  publish('setSearchPosition', after(180), false);
  await restAt(180);
  publish('stepSearch', '-1');
  // From 180, in the middle of the gap, one frame back is the last one that was recorded before
  // it: 120 - 0.066 = 119.934.
  await restAt(119.934);
  // Lies behind the last recording but before the end of the range. `#skip` finds 550 < 600 and so
  // says "No Search"; with the end itself as the start it would say "At END".
  publish('setSearchPosition', after(550), false);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['No Search']);
  await expect.poll(() => demo.openSearches()).toEqual({ metadata: 1, search: 0, thumbnails: 0 });
});

// `ended` counts the sessions that are gone when all has settled. Late metadata is one, as no
// search was asked for with it. Where the search is late, its metadata had been answered already
// and gives way to the second answer, so that both sessions end.
test.each([
  { kind: 'metadata', path: urls.metadata, name: 'searchMetadataRetrieved', ended: 1 },
  { kind: 'search', path: urls.search, name: 'searchCreated', ended: 2 },
] as const)(
  'a $kind that is answered late is ended, and nobody hears of it',
  async ({ kind, path, name, ended }) => {
    const { demo, cameras, seen, search, restAt, listEnded } = await startSearching();
    await demo.seizeOne(path);
    search(cameras.slice(0, 3));
    // The web service has opened the session by now, though the page hasn't heard of it. Without
    // this wait the second search could overtake the first request, and nothing would be left to
    // end.
    await expect.poll(async () => (await demo.openSearches())[kind]).toBe(1);
    search(cameras.slice(0, 1));
    await restAt(0);
    await demo.release(path);

    await expect.poll(listEnded).toHaveLength(ended);
    expect(await demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
    expect(seen.filter(([of]) => of === name)).toHaveLength(1);
  },
);

test('the last wish wins, also one from before there is a search', async () => {
  const { demo, last, search, restAt, listSpeeds } = await startSearching();
  await demo.hold(urls.search);
  search();
  await expect.poll(async () => (await demo.requests(urls.search)).length).toBe(1);
  publish('changePlayState', playState.play);
  // Comes while the search is still being opened, so `#changeWish` just puts it in place of the
  // wish to play. The search then starts at 2x without playing at 1x first.
  publish('changeSearchSpeed', 200);
  await demo.release(urls.search);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['2x']);

  publish('setSearchPosition', recorded.start, false);
  await restAt(0);
  await demo.hold({ path: urls.speed });
  publish('changePlayState', playState.play);
  await expect.poll(listSpeeds).toContain('100');
  // The request for 100 has arrived but isn't answered. The pause must neither get lost nor
  // overtake it, so the speeds end with 100 and then 0.
  publish('changePlayState', playState.pause);
  const told = record('playStateChange', 'searchTimeUpdated');
  await demo.release({ path: urls.speed });
  // What follows the late answer is one message, and it tells the time. A `playStateChange` here
  // would mean that the answer to the outdated wish had made the buttons show "play" again.
  await expect.poll(() => told).toHaveLength(1);
  expect(last('updatePlayStateDisplay')).toEqual(['Paused']);
  expect(told[0]?.[0]).toBe('searchTimeUpdated');
  expect((await listSpeeds()).slice(-2)).toEqual(['100', '0']);
});

// `left` is the number of searches that remain: the one at 300 or its successor, and none with
// thumbnails. "Plays on" asks for direction 1 while -1 is wanted; the signs differ, so
// `#changeSpeed` gives normal speed forward, and `#changeWish` drops the way back and plays the
// search that was there before. Without `time` there is no timeline whose time could be checked.
test.each([
  { deed: 'pauses', go: () => publish('changePlayState', playState.pause), time: 300, left: 1 },
  { deed: 'plays on', go: () => publish('slowDownSearch', 1), time: 300, left: 1 },
  { deed: 'goes elsewhere', go: () => publish('setSearchPosition', recorded.start, false), time: 0, left: 1 },
  { deed: 'looks at thumbnails', go: () => publish('searchModeChange', searchMode.thumbnail), left: 0 },
])(
  'who $deed while the way back is still being opened leaves nothing open of that',
  async ({ go, time, left }) => {
    const { demo, after, last, search, restAt, listEnded } = await startSearching();
    // The mode is shared by the tests of this module, and one of these cases leaves it at
    // thumbnails. The others search on the timeline.
    onTestFinished(() => publish('searchModeChange', searchMode.timeline));
    search();
    await restAt(0);
    publish('setSearchPosition', after(300), false);
    await restAt(300);
    // Going from 0 to 300 has ended sessions too, so the check below compares with this count
    // instead of with zero.
    const ended = (await listEnded()).length;
    await demo.seizeOne(urls.search);
    publish('slowDownSearch', -1);
    // Two are open at once: the one at 300, which the user still sees, and the one that leads
    // back, whose answer is kept from the page.
    await expect.poll(async () => (await demo.openSearches()).search).toBe(2);
    expect(last('updatePlayStateDisplay')).toEqual(['Loading…']);
    go();
    await demo.release(urls.search);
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
  // Refuses one request, so that the repetition gets through. The failure comes while the search
  // at 300 is still open, and that must be gone as well in the end.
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
  const count = (await listSpeeds()).length;
  await demo.hold({ path: urls.speed });
  publish('changePlayState', playState.pause);
  await expect.poll(listSpeeds).toHaveLength(count + 1);
  // The pause is on its way but unconfirmed, and yet the wanted speed is 0 already. So "Reverse"
  // begins at -100. If the speed that was confirmed last counted, the press would be taken as
  // slowing down from -100.
  publish('slowDownSearch', -1);
  await demo.release({ path: urls.speed });
  await expect.poll(async () => (await listSpeeds()).slice(count)).toEqual(['0', '-100']);
  expect(state.playState).toBe(playState.play);
});

test('from the end on there is nothing to play, but still the last frame to look at', async () => {
  const { server, cameras, after, restAt } = await startSearching();
  // Doesn't use `search`, as that always asks for 600 seconds. Here the end of the range must be
  // the very moment that the user goes to.
  publish('retrieveSearchMetadata', server, cameras.slice(0, 2), [], after(0), after(60), false);
  await restAt(0);
  const shown = record('displayMetadataFrame', 'displayNoVideo');
  publish('setSearchPosition', after(60), false);
  const forBothPanels = Array(2).fill('displayMetadataFrame');
  const listShown = () => shown.map(([name]) => name);
  // Checked without a poll: the stills have to be there as soon as the message has been published,
  // one for each of the two panels, before the web service has said anything about a search.
  expect(listShown()).toEqual(forBothPanels);
  await expect.poll(listShown).toEqual([...forBothPanels, ...forBothPanels]); // the search has found nothing
});

test('where a wider range is refused, the search stays as it is', async () => {
  const { server, cameras, after, restAt } = await startSearching();
  const week = after(7 * 86_400);
  publish('retrieveSearchMetadata', server, cameras.slice(0, 1), [], after(0), week, false);
  await restAt(0);
  const ended = record('searchDestroyed');
  publish('zoomSearch', false);
  // The click waits for the dialog, and so proves that the wider range was refused. That nothing
  // was destroyed would otherwise also hold if the zoom had not been dealt with yet.
  await page.getByRole('button', { name: 'OK' }).click();
  expect(ended).toEqual([]);
});

// `shown` holds the arguments of `slice`: [0, 1] is the first camera alone, and [1, 3] the second
// and the third. While the metadata fails, nothing is known of the new cameras, so the old one
// stays at second 60. Once the metadata is there, the new cameras are shown from their start, even
// if the search itself fails.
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
    await demo.answerOne(path, { status: 500 });
    const unseen = record('displayNoVideo');
    search(cameras.slice(1, 3));
    await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['Connecting…']);
    expect(last('searchTimeUpdated')?.[0]).toEqual(after(time));
    expect(held()).toEqual(cameras.slice(...shown));
    await expect.poll(hurryUntil(() => last('updatePlayStateDisplay')?.[0])).toBe('Paused');
    expect([held(), last('searchTimeUpdated')?.[0]]).toEqual([cameras.slice(1, 3), after(0)]);
    // The panels go from one picture to the next, and are not cleared while the page tries again.
    expect(unseen).toEqual([]);
  },
);

test('a speed is asked for again, and where it is refused for good, everybody hears that the old one stands', async () => {
  const { demo, last, search } = await startSearching();
  await demo.answerOne(`${urls.speed}/100`, { status: 500 });
  search();
  publish('changePlayState', playState.play);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['1x']);
  // Unlike the 500 above, which is given once and followed by another try, a 400 ends the matter.
  // The wanted 200 has been told by then, so the 100 that still holds must be told after it.
  await demo.answer(`${urls.speed}/200`, { status: 400 });
  const told = record('searchSpeedChanged');
  publish('speedUpSearch', 1);
  await expect.poll(() => told.map(([, speed]) => speed), { timeout: 10_000 }).toEqual([200, 100]);
  expect(last('updatePlayStateDisplay')).toEqual(['1x']);
});

test('a speed that has failed is not asked for again once the user wants to stand still', async () => {
  const { demo, search, restAt, listSpeeds } = await startSearching();
  search();
  await restAt(0);
  await demo.answer(`${urls.speed}/100`, { status: 500 });
  publish('changePlayState', playState.play);
  await expect.poll(listSpeeds).toContain('100');
  publish('changePlayState', playState.pause);
  publish('stepSearch', '+1');
  await restAt(0.067);
  // The step comes after the pause, so once the search rests at 0.067 both have been dealt with,
  // and a repetition of the failed speed would have had its chance.
  expect((await listSpeeds()).filter((speed) => speed === '100')).toHaveLength(1);
});

test('who plays on from another time while the next search is awaited finds that playing as well', async () => {
  const { demo, cameras, after, last, search, restAt } = await startSearching();
  search();
  await restAt(0);
  await demo.hold(urls.metadata);
  search(cameras.slice(2, 3));
  // No answer has come for the third camera yet, so `#follow` also writes the wish into what is
  // awaited. That search then begins playing, although the buttons were pressed for the one
  // before.
  publish('changePlayState', playState.play);
  publish('setSearchPosition', after(60), true);
  await demo.release(urls.metadata);
  await expect.poll(held).toEqual(cameras.slice(2, 3));
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['1x']);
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
  // While the page connects again, both panels get a still of the place where the search was lost,
  // and the play state stays at "play", as the user hasn't stopped anything.
  expect(stills).toHaveLength(2);
  expect(state.playState).toBe(playState.play);
  await expect.poll(hurryUntil(() => last('updatePlayStateDisplay')?.[0])).toBe('1x');
  expect(Number(last('searchTimeUpdated')?.[0])).toBeGreaterThanOrEqual(+after(60));

  publish('changePlayState', playState.pause);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['Paused']);
  await demo.endSessions();
  publish('slowDownSearch', -1);
  await expect.poll(hurryUntil(() => last('updatePlayStateDisplay')?.[0])).toBe('-1x');
  expect(await demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

test('a step that finds its search lost is made in the next one, also while that is awaited', async () => {
  const { demo, system, after, search, restAt } = await startSearching({ recorders: ['depot'] });
  await logIn(system, { by: 'password', username: 'admin', password: 'harbour' });
  search(system.cameras.slice(0, 2));
  await restAt(0);
  // The old search and the new one may rest at the same time, so the test waits for another object
  // in `state.search` before it looks at where that stands.
  const lost = state.search;
  await demo.endSessions();
  publish('stepSearch', '+10');
  await expect.poll(hurryUntil(() => state.search)).not.toBe(lost);
  await restAt(0.667);

  publish('setSearchPosition', after(60), false);
  await restAt(60);
  await demo.endSessions();
  await demo.hold(urls.metadata);
  await checkSession(system); // gets a new log-in, with which the search begins anew
  // The latest metadata request has begun and not ended, so the step falls into the time in which
  // the repeated search is awaited. `#follow` keeps a step for a search that is repeated; for a
  // different one it keeps the speed alone.
  await expect.poll(async () => (await demo.requests(urls.metadata)).at(-1)?.endedAt).toBeUndefined();
  publish('stepSearch', '+10');
  await demo.release(urls.metadata);
  await restAt(60.667);
});

test('cameras that somebody deletes are left out of what is asked next, and the others go on', async () => {
  const { demo, system, server, after, last, search, restAt } = await startSearching();
  await loadSystem(system);
  const cameras = system.cameras.slice(0, 3);
  const [first, second, third] = cameras.map(({ name }) => name);
  search(cameras);
  await restAt(0);
  const remove = async (...names: (string | undefined)[]) => {
    const { length } = system.cameras;
    for (const name of names) await demo.deleteItem(server.id, 'cameras', name ?? '');
    readCamerasAgain(server, 'device');
    // The next search leaves out what the list of the system lacks, so a shift before the list has
    // been read again would still ask for the deleted cameras.
    await expect.poll(() => system.cameras.length).toBe(length - names.length);
  };

  await remove(third);
  publish('shiftSearch', 'shiftLeft');
  // A shift moves the range by half its length: 600 / 2 = 300 seconds. The later shift to the
  // right brings it back to 0.
  await restAt(-300);
  expect(held()).toEqual(cameras);
  publish('changePlayState', playState.play);
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['1x']);

  // Now none of the searched cameras is left. The range still moves, the text says that there is
  // no search, and the panels keep the cameras, so that the user sees what was meant.
  await remove(first, second);
  publish('shiftSearch', 'shiftRight');
  await expect
    .poll(() => [last('updatePlayStateDisplay')?.[0], state.searched?.start])
    .toEqual(['No Search', after(0)]);
  expect(held()).toEqual(cameras);
});

test('a search keeps what is deleted, and asks about it again once it is back', async () => {
  const { demo, system, server, after, restAt } = await startSearching({ recorders: ['depot'] });
  await loadSystem(system);
  await listsOf(system).audio.ask();
  const { cameras, audio } = system;
  const [[gone, other], [microphone]] = [cameras, audio];
  if (!gone || !other || !microphone) throw new Error('The depot has cameras and a microphone.');
  /** Expects that what was recorded and the search have both been asked for with these inputs. */
  const expectAsked = async (...inputs: KZWEB2.RecordedInput[]) => {
    for (const path of [urls.metadata, urls.search]) {
      const listNamed = async () => {
        // Requests with an `action` are for single frames or for a session that is open already.
        // Without this filter, the latest one could be such a request, which doesn't name what was
        // searched.
        const isFrame = ({ query }: LoggedRequest) => query.some(([name]) => name === 'action');
        const { query = [] } = (await demo.requests(path)).findLast((request) => !isFrame(request)) ?? {};
        return query.filter(([name]) => name === 'camera' || name === 'audio');
      };
      const wanted = inputs.map((input) => [input === microphone ? 'audio' : 'camera', `${input.id}`]);
      await expect.poll(listNamed).toEqual(wanted);
    }
  };
  publish('retrieveSearchMetadata', server, [gone, other], [microphone], after(0), after(600), false);
  await restAt(0);
  await expectAsked(gone, other, microphone);

  // Stands in for a deletion by giving the system shorter lists; the arrays themselves stay
  // untouched, so that the same objects can be put back below.
  Object.assign(system, { cameras: cameras.slice(1), audio: [] });
  publish('shiftSearch', 'shiftLeft');
  await restAt(-300);
  await expectAsked(other);

  Object.assign(system, { cameras, audio });
  publish('shiftSearch', 'shiftRight');
  await restAt(0);
  await expectAsked(gone, other, microphone);
});

test('a search that is refused because the log-in is lost begins with the next one, and only a missing right is told of', async () => {
  const { demo, system, last, search } = await startSearching({ recorders: ['depot'] });
  await logIn(system, { by: 'password', username: 'admin', password: 'harbour' });
  await demo.endSessions();
  search(system.cameras.slice(0, 2));
  await expect.poll(() => last('updatePlayStateDisplay')).toEqual(['Paused']);
  expect(page.getByRole('alertdialog').elements()).toEqual([]);

  // Kept to compare by identity: a shift that is refused must leave the very same object in
  // effect, not one with a moved range.
  const { searched } = state;
  await demo.answer(urls.metadata, { status: 403 });
  publish('shiftSearch', 'shiftLeft');
  await expect.element(page.getByText('You do not have permission to search.')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
  expect(last('updatePlayStateDisplay')).toEqual(['Paused']);
  expect(state.searched).toBe(searched);
});

test('with a log-out all that was searched ends first, also what is still being opened', async () => {
  const { demo, system, server, search, listEnded } = await startSearching({ recorders: ['depot'] });
  await answerOf((callback) => server.login(callback, 'admin', 'harbour'));
  // Read while logged in, as the end of the test looks for this session among those that were
  // ended.
  const { sessionId } = server;
  await demo.seizeOne(urls.search);
  search();
  await expect.poll(async () => (await demo.openSearches()).search).toBe(1);
  logOut(system);
  await demo.release(urls.search);
  await expect.poll(listEnded).toHaveLength(3);
  // Index 2 is the last of three, after the metadata and the search. The log-in has to outlive
  // both, and so waits even for the search whose answer was still being kept back at the log-out.
  expect((await listEnded()).indexOf(sessionId)).toBe(2);
  expect(await demo.openSearches()).toEqual({ metadata: 0, search: 0, thumbnails: 0 });
});

test('thumbnails are asked for once, and lead to their moment', async () => {
  const { demo, cameras, after, last, search } = await startSearching();
  search(cameras.slice(0, 1));
  publish('searchModeChange', searchMode.thumbnail);
  const { length } = state.currentPanelItems.layout;
  publish('destroyThumbnailSearch', length);
  await expect.poll(() => last('thumbnailSearchCreated')?.[1]).toEqual(after(0));
  publish('destroyThumbnailSearch', length);
  const frame = state.currentPanelItems.items[3];
  if (!(frame instanceof KZWEB2.ThumbnailSearchInfo)) throw new Error('The panel shows no thumbnail.');
  // Neither the change of mode nor the two messages that destroy the thumbnails may lead to a
  // second request.
  expect(await demo.requests(urls.thumbnail)).toHaveLength(1);

  publish('thumbnailPlay', frame);
  const time = frame.frameTimestamp * 1000;
  // The items begin at 0 and lie 66 seconds apart, so index 3 is at second 198. `frameTimestamp`
  // is in seconds, hence the factor 1000.
  expect(time).toBe(+after(3 * 66));
  await expect.poll(() => Number(last('searchTimeUpdated')?.[0]) - time).toBeGreaterThan(500);
  expect(await demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

test('who comes back from thumbnails of another system that are still awaited gets the timeline of that system alone', async () => {
  const { demo, cameras, after, search, restAt, second } = await startSearching({
    recorders: ['testRoom', 'testRoom'],
  });
  const [others] = await resultsOf<[KZWEB2.Camera[]]>((callback) => second.server.getCameras(callback));
  search();
  await restAt(0);
  publish('searchModeChange', searchMode.thumbnail);
  await demo.hold(urls.metadata);
  publish('retrieveSearchMetadata', second.server, others.slice(4, 5), [], after(0), after(600), false);
  publish('searchModeChange', searchMode.timeline);
  // The other system hasn't answered yet, so the timeline shows what is still in effect, the first
  // two cameras of the first system.
  expect(held()).toEqual(cameras.slice(0, 2));
  await demo.release(urls.metadata);
  await expect.poll(held).toEqual(others.slice(4, 5));
  expect(state.searched).toMatchObject({ server: second.server, cameras: others.slice(4, 5) });
});

test.each([urls.metadata, urls.search])(
  'live mode is left alone by the answer of %s, and the search is found where it was',
  async (path) => {
    const { demo, after, search, restAt } = await startSearching();
    await demo.hold(path);
    search();
    publish('setSearchPosition', after(60), false);
    await expect.poll(async () => (await demo.requests(path)).length).toBe(1);
    publish('modeChange', mode.live);
    // Messages that would change panels, playing or sound. In live mode these belong to what is
    // watched there, so an answer for the search must cause none of them.
    const touched = record(
      'attachItemPanel',
      'detachItemPanel',
      'changePanelLayout',
      'changePlayState',
      'detachAudioInput',
      'loadFramePanel',
      'displayNoVideo',
      'updateSearchFramesForTime',
    );
    await demo.release(path);
    // The page asks for the time once a search is open. This request shows that the late answer
    // has been dealt with, and that the empty list below isn't just a matter of looking too soon.
    await expect.poll(async () => (await demo.requests(urls.time)).length).toBe(1);
    publish('panelZoomed', 0, true, -1);
    expect(touched).toEqual([]);
    publish('modeChange', mode.search);
    await restAt(60);
    expect(state.currentPanelItems.layout.length).toBe(4);
  },
);

test('a digital-PTZ view shows the same part of its camera after the user has gone to another time', async () => {
  const { system, after, search, restAt } = await startSearching({ recorders: ['depot'] });
  await loadSystem(system);
  search(system.cameras.filter(({ digitalPtzTypes }) => digitalPtzTypes.length > 0).slice(0, 1));
  await restAt(0);
  const getView = () => state.currentPanelItems.items[0] as KZWEB2.Camera;
  const camera = getView();
  const rectangle = new KZWEB2.DigitalPtzRectangle(100, 100, 320, 240);
  publish('createPanelDigitalPtz', 0, camera.digitalPtzTypes[0] ?? '', rectangle);
  // Asked for again, because the view has taken the place of the camera in panel 0. The camera is
  // compared with the view's `sourceCamera` at the end.
  const view = getView();
  await expect.poll(() => [isMade(view), view.digitalPtzView?.rectangle]).toMatchObject([true, { x: 100 }]);

  view.setDigitalPtzRectangle(undefined, 200, 100, 320, 240);
  publish('setSearchPosition', after(30), false); // before anybody knows how far the view has moved
  await expect.poll(() => state.search?.searchId).toBeTruthy();
  publish('setSearchPosition', after(60), false); // before it is there again
  await restAt(60);
  await expect.poll(() => [isMade(view), view.digitalPtzView?.rectangle]).toMatchObject([true, { x: 200 }]);
  expect(getView()).toBe(view);
  expect(view.sourceCamera).toBe(camera);
});

test('a dewarped view shows its preset again after the user has gone to another time', async () => {
  const { demo, system, after, search, restAt } = await startSearching({ recorders: ['depot'] });
  await loadSystem(system);
  search(system.cameras.filter(({ digitalPtzTypes }) => digitalPtzTypes.includes('dewarp')).slice(0, 1));
  await restAt(0);
  publish('createPanelDigitalPtz', 0, 'dewarp');
  const view = state.currentPanelItems.items[0] as KZWEB2.Camera;
  await expect.poll(() => isMade(view)).toBe(true);
  // Copies the id now, since the same view gets another one when it is made anew for the next
  // search. The preset must then have gone to the old id and to the new one, once each.
  const sentTo = [view.id];
  const listRecalls = async () =>
    (await demo.requests(urls.ptz)).flatMap(({ form }) =>
      new Map(form).get('preset') === '2' ? Number(new Map(form).get('camera')) : [],
    );
  cameraMoves.goToPreset(view, '2');
  await expect.poll(listRecalls).toEqual(sentTo);

  publish('setSearchPosition', after(60), false);
  await restAt(60);
  await expect.poll(() => isMade(view) && view.id !== sentTo[0]).toBe(true);
  expect(await listRecalls()).toEqual([...sentTo, view.id]);
});

test('who logs in anew sees the cameras that are searched, and no view from before', async () => {
  const { system, search, restAt } = await startSearching({ recorders: ['depot'] });
  const searchFisheye = async () => {
    await loadSystem(system);
    const cameras = system.cameras.filter(({ digitalPtzTypes }) => digitalPtzTypes.length > 0).slice(0, 1);
    search(cameras);
    await restAt(0);
    return cameras;
  };
  const [camera] = await searchFisheye();
  publish('createPanelDigitalPtz', 0, camera?.digitalPtzTypes[0] ?? '');
  expect(held()).not.toContain(camera);
  logOut(system);
  const [present] = await searchFisheye();
  // Compared by identity with the camera that was loaded after the second log-in: neither the
  // earlier object nor the view that was made of it may come back.
  expect(held()[0]).toBe(present);
});

test('a search that runs into frames which have yet to come waits for them, and plays on to its end', async () => {
  const { demo, after, last, search, restAt } = await startSearching();
  const text = () => last('updatePlayStateDisplay')?.[0];
  const time = () => Number(last('searchTimeUpdated')?.[0]) - +after(0);
  // Half of the frames have arrived, so a search that stops here has not reached its end. The same
  // standstill with complete frames would mean "At END".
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
    await demo.answer(path, answer);
    await expect.poll(text).toBe('Loading…');
    await demo.release(path);
    await expect.poll(text).toBe('1x');
  }
  await demo.release(urls.searchStatus);
  publish('changeSearchSpeed', 6400);
  await expect.poll(text, { timeout: 20_000 }).toBe('At END');
  // In milliseconds: the full 600 seconds. The standstills before must not have been taken for the
  // end.
  await expect.poll(time).toBe(600_000);
});

test('whoever pauses a search that waits for its frames is told that it is paused', async () => {
  const { demo, last, search, restAt } = await startSearching();
  const text = () => last('updatePlayStateDisplay')?.[0];
  const asksOn = async (times: number) => {
    const count = async () => (await demo.requests(urls.searchStatus)).length;
    // Counts from the present number on, so that requests from before the call don't satisfy the
    // wait.
    const before = await count();
    await expect.poll(count, { timeout: 10_000 }).toBeGreaterThanOrEqual(before + times);
  };
  const status = { status: 0, frames: { retrieved: 50, total: 100 } };
  await demo.answer(urls.searchStatus, { body: { success: true, status } });
  await demo.answer(urls.speed, { body: '0' });
  search();
  await restAt(0);
  publish('changePlayState', playState.play);
  await expect.poll(text).toBe('Loading…');

  const held = { path: urls.searchStatus, method: 'GET' };
  await demo.hold(held);
  await asksOn(2); // one of them is asked in any case
  publish('changePlayState', playState.pause);
  await expect.poll(text).toBe('Paused');
  await demo.release(held);
  // One more question after the release shows that the held answer has been taken in. It told of
  // missing frames, and must not bring "Loading…" back over "Paused".
  await asksOn(1);
  expect(text()).toBe('Paused');
});

test('a search that rests before its first frames are there shows them once they have come', async () => {
  const { demo, search } = await startSearching();
  const life = new AbortController();
  onTestFinished(() => life.abort());
  // Plays the part of the controls for quality and size, which are not on this page, and answers
  // at once when a panel asks for their values.
  const answer = () => {
    publish('rangeSelectorValue', 'quality', 7);
    publish('rangeSelectorValue', 'size', 50);
  };
  subscribe('getRangeSelectorValue', answer, life.signal);
  const status = { status: 0, frames: { retrieved: 0, total: 100 } };
  await demo.answer(urls.searchStatus, { body: { success: true, status } });
  await demo.answer(urls.video, { status: 204 });
  search();
  await expect.poll(held).toHaveLength(2);
  for (const panel of [0, 1]) publish('showPanel', panel, 301, 401, 0, 0);
  await expect.poll(() => container.textContent).toContain('acquiring video...');
  await demo.release(urls.video);
  await demo.release(urls.searchStatus);
  await expect.poll(() => container.querySelectorAll('.hasVideo')).toHaveLength(2);
  expect(container.textContent).not.toContain('acquiring video...');
});

test('in a hidden tab a search rests, and goes on from there, unless it is listened to', async () => {
  const { demo, server, last, search, restAt, listSpeeds } = await startSearching();
  const hide = (isHidden: boolean) => {
    // The browser doesn't let a script hide its own tab, so the property is replaced and the event
    // is sent by hand, in this order, as the listener reads the property.
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  onTestFinished(() => {
    state.audioInput = undefined;
    vi.restoreAllMocks();
  });
  const text = () => last('updatePlayStateDisplay')?.[0];
  await demo.hold(urls.metadata);
  search();
  publish('changePlayState', playState.play);
  hide(true); // while it is still being looked for
  await demo.release(urls.metadata);
  await restAt(0);
  hide(false);
  await expect.poll(text).toBe('1x');
  publish('setSearchPosition', recorded.start, false);
  await restAt(0);
  // The search rests already, so there is nothing to interrupt, and coming back must not set it
  // playing.
  hide(true);
  hide(false);
  publish('changeSearchSpeed', 200);
  await expect.poll(text).toBe('2x');
  hide(true);
  await expect.poll(text).toBe('Paused');
  hide(false);
  await expect.poll(text).toBe('2x');
  // In turn: 0 as it opens in the hidden tab, 100 on the return, 0 for the new search at the
  // start, 200 as asked, 0 when hidden, and 200 again after that.
  expect(await listSpeeds()).toEqual(['0', '100', '0', '200', '0', '200']);

  state.audioInput = new KZWEB2.AudioDevice(server, 1);
  hide(true);
  await new Promise(requestAnimationFrame);
  // With sound attached, `#followPage` leaves the speed as it is, so the six requests from above
  // are still all there are.
  expect(await listSpeeds()).toHaveLength(6);
});
