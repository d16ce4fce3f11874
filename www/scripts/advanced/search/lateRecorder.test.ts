/*
 * Runs the real search widgets in a browser against demo recorders whose answers can be held,
 * delayed, replaced or made to fail. Each test starts from the same search of two cameras, steers
 * it through the bus or the page, and compares what the panels, the list, the address and the
 * export say is searched. The widgets are built once and shared, so every search is undone when
 * its test ends. Most expectations poll, since answers come late; those that don't poll check what
 * must already hold at that moment.
 */
import { hurry } from '@brinmoor/chain';
import { deviceClock } from '@brinmoor/recordings';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { frameNumberAt, readFrameNumber } from '../../../../demo/frameNumbers';
import { pixelsOf } from '../../../../test/browser/pixelsOf';
import { config } from '../../api-v2/head/config';
import { SearchStatusType } from '../../api-v2/head/states';
import { urls } from '../../api-v2/head/urls';
import type { ItemId } from '../../api-v2/ItemId';
import { Camera } from '../../api-v2/video/Camera';
import { CurrentScreen } from '../address/CurrentScreen';
import type { ItemReference } from '../address/Screen';
import { publish, subscribe } from '../core/bus';
import { mode, playState, searchMode } from '../core/types';
import { PanelManager } from '../panels/PanelManager';
import { recordedTenMinutes } from '../panels/testing/recordedTenMinutes';
import { state } from '../state/state';
import { loadSystem } from '../systems/loadSystem';
import { logOut } from '../systems/logOut';
import { StateManager } from '../systems/StateManager';
import { listsOf } from '../systems/systemLists';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { readExportChoice } from './export/exportChoice';
import { recordingName } from './export/recordingName';
import { SaveImageController } from './export/SaveImageController';
import { VideoExportController } from './export/VideoExportController';
import { SearchCameraList } from './SearchCameraList';
import { SearchController } from './SearchController';
import { SearchMetadata } from './SearchMetadata';
import { SearchModeToggle } from './SearchModeToggle';

const MINUTE = 60_000;

// The widgets live as long as the page, so all tests share them.
const create = (name = 'div') => document.body.appendChild(document.createElement(name));
const [list, panels, bar] = [create(), create(), create()];
bar.id = 'SearchBar';
panels.style.height = '300px';
// Answers in place of a range selector: 100 when asked for the size, 7 for any other name.
subscribe('getRangeSelectorValue', (name) => publish('rangeSelectorValue', name, name === 'size' ? 100 : 7));
new StateManager();
new PanelManager({ container: panels });
new SearchModeToggle({ timeline: create('button'), thumbnail: create('button') });
new SearchCameraList({ node: list });
new VideoExportController();
new SaveImageController();
new SearchController();
new SearchMetadata({ container: bar });
const screen = new CurrentScreen(() => {});

beforeEach(async () => {
  await page.viewport(1300, 900);
});

const { start, end } = recordedTenMinutes();
/**
 * Instants are given relative to the start of the recording: minute(5) is start plus 300,000 ms.
 */
const minute = (count: number) => new Date(start.getTime() + count * MINUTE);
const input = (name: string) => page.getByRole('treeitem', { name, exact: true });
/**
 * Sorted, so that the order in the page doesn't matter; expected lists must therefore be in sorted
 * order too.
 */
const textsOf = (selector: string) =>
  [...document.querySelectorAll(selector)].map((element) => element.textContent.trim()).sort();

/** The test room in search mode, with the first two cameras searched. */
async function searchTwo() {
  const { demo, first } = await startDemoSystems({ recorders: ['testRoom'] });
  await loadSystem(first);
  // The tests take microphones from `audio` and look up their names there, so the list must be
  // loaded before the search starts.
  await listsOf(first).audio.ask();
  publish('modeChange', mode.search);
  // Registered before the first expectation, so that a test that fails also leaves the shared
  // widgets without a system, in timeline and configuration mode.
  onTestFinished(() => {
    logOut(first);
    publish('searchModeChange', searchMode.timeline);
    publish('modeChange', mode.configuration);
  });
  await expect.element(input('Camera 1')).toBeVisible();
  publish('retrieveSearchMetadata', first.server, first.cameras.slice(0, 2), [], start, end, false);
  // Goes on only when the search is open, since the tests compare or replace `state.search`
  // afterwards.
  await expect.poll(() => state.search).toBeDefined();

  // An id that the system doesn't have gives undefined in its place, so a wrong reference makes
  // the comparison fail instead of being dropped.
  const namesIn = (inputs: readonly { id: ItemId; name: string }[], references: readonly ItemReference[]) =>
    references.map(({ itemId }) => inputs.find(({ id }) => id === itemId)?.name);
  /** What everything that the user sees or takes along says is searched: all of it must mean the same. */
  const look = () => {
    const described = screen.describe();
    const choice = readExportChoice();
    // Outside search mode, or without an export choice, there is nothing to compare; a polling
    // expectation then simply tries again.
    if (described?.mode !== 'search' || !choice) return undefined;
    // Minutes since the start of the recording: two minutes later gives 2, one shift to the left
    // gives -5. A missing time counts as 0, the epoch, and so lies far from any expected value.
    const minuteOf = (time: Date | number = 0) => (Number(time) - Number(start)) / MINUTE;
    return {
      panels: state.currentPanelItems.items.flatMap((item) => (item instanceof Camera ? item.name : [])),
      bold: textsOf('.srch-disp'),
      rows: textsOf('.inputNames button .inputName'),
      address: [...namesIn(first.cameras, described.items), ...namesIn(first.audio, described.audioInputs)],
      exported: choice.inputs.map(({ name }) => name),
      from: [minuteOf(described.span?.start), minuteOf(choice.start)],
    };
  };
  return { demo, system: first, look };
}

/**
 * The whole view when nothing disagrees. `from` stands for the start of both the address and the
 * export, so allAre(names, -10) expects [-10, -10].
 */
const allAre = (names: readonly string[], from = 0) => ({
  panels: names,
  bold: names,
  rows: names,
  address: names,
  exported: names,
  from: [from, from],
});

const ticked = () => textsOf('.searchInput[aria-checked=true]');

test('until a late answer comes, all means the search before, and then all means the new one, but for the choice of the user', async () => {
  const { demo, look } = await searchTwo();
  await expect.poll(look).toEqual(allAre(['Camera 1', 'Camera 2']));
  const { search } = state;

  // From here on the answer about recordings is kept back, so the new search stays awaited until
  // the release below.
  await demo.hold(urls.metadata);
  // This click takes the tick from Camera 1 and the next one gives it to Camera 3, so Cameras 2
  // and 3 are searched.
  await input('Camera 1').click();
  await input('Camera 3').click();
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  await expect.element(page.getByText('Loading…')).toBeVisible();
  publish('shiftSearch', 'shiftLeft');
  publish('shiftSearch', 'shiftLeft'); // goes on from what is awaited
  // Ticked after the search was started: it must keep its tick, but not become part of the awaited
  // search.
  await input('Camera 4').click();
  await page.getByLabelText('Start time').fill('01:00');
  // Not polled: while the answer is held, nothing may have changed yet, neither names nor times.
  expect(look()).toEqual(allAre(['Camera 1', 'Camera 2']));
  // Even the search object must be the same one, not an equal one opened anew.
  expect(state.search).toBe(search);

  await demo.release(urls.metadata);
  // Two shifts of five minutes each give -10. Had the second one started from the old span, this
  // would be -5.
  await expect.poll(look).toEqual(allAre(['Camera 2', 'Camera 3'], -10));
  expect(ticked()).toEqual(['Camera 2', 'Camera 3', 'Camera 4']);
  await expect.element(page.getByLabelText('Start time')).toHaveValue('01:00');
  // The replaced search must be closed on the recorder as well, so one of each kind is left.
  await expect.poll(() => demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

test('a camera is searched from its panel in the span of the bar, and a microphone leaves no camera behind', async () => {
  const { system, look } = await searchTwo();
  const [, , third] = system.cameras;
  const [microphone] = system.audio;
  if (!third || !microphone) throw new Error('The test room has cameras and microphones.');
  // Live mode and back, so that the inputs are set in a search mode that was entered again.
  publish('modeChange', mode.live);
  publish('modeChange', mode.search);
  publish('setSearchInputs', [third], []);
  await expect.poll(look).toEqual(allAre(['Camera 3']));
  expect(ticked()).toEqual(['Camera 3']);

  // `panels` holds cameras alone, so a search of one microphone must leave it empty, while all
  // else names the microphone.
  publish('setSearchInputs', [], [microphone]);
  await expect.poll(look).toEqual({ ...allAre([microphone.name]), panels: [] });
});

test('thumbnails show one camera of several, and whoever comes back finds all rows and that camera', async () => {
  const { demo, look } = await searchTwo();
  publish('searchModeChange', searchMode.thumbnail);
  await expect.poll(() => textsOf('.inputNames button')).toEqual([]);
  await input('Camera 2').click();
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  await expect.poll(async () => (await demo.openSearches()).thumbnails).toBe(1);
  // Thumbnails aren't camera panels, hence the empty list; everything else means the one camera.
  expect(look()).toEqual({ ...allAre(['Camera 2']), panels: [] });

  await demo.hold(urls.metadata);
  publish('searchModeChange', searchMode.timeline);
  // While the metadata is held, the single camera of the thumbnails is still all that is searched.
  await expect.poll(look).toEqual(allAre(['Camera 2']));
  await demo.release(urls.metadata);
  const both = ['Camera 1', 'Camera 2'];
  const seen = { panels: ['Camera 2'], bold: ['Camera 2'] };
  // `changeMode` finds Camera 2 among the two timeline cameras, so it keeps both rows and selects
  // only that one: one panel, one bold name, two rows.
  await expect.poll(look).toMatchObject({ ...seen, rows: both, exported: both });
  await expect.poll(() => demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

test.each([
  { deed: 'gone to another time', go: () => publish('setSearchPosition', minute(5), false) },
  { deed: 'played on', go: () => publish('changePlayState', playState.play) },
])(
  'a picture is saved as it was on the screen, also when the user has $deed before a slow recorder gives it',
  async ({ go }) => {
    const { demo, system } = await searchTwo();
    await expect.poll(() => textsOf('#PlayStat')).toEqual(['Paused']);
    const saved: HTMLAnchorElement[] = [];
    // Catches the link instead of letting the browser download it. It is a plain function because
    // `this` must be the clicked link.
    const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
      this: HTMLAnchorElement,
    ) {
      saved.push(this);
    });
    onTestFinished(() => click.mockRestore());
    const [camera] = system.cameras;
    if (!camera) throw new Error('The test room has cameras.');

    // Every answer now takes a second, so `go` has moved the search before the picture can arrive.
    await demo.delay('*', 1000);
    publish('startImageDownload', camera);
    go();
    await expect.poll(() => saved.length).toBe(1);
    await demo.release('*');
    // The name must carry the time at which the picture was asked for, not minute 5 or a later
    // frame.
    expect(saved[0]?.download).toBe(`${recordingName(camera, start, deviceClock)}.jpg`);
    const picture = new Image();
    picture.src = saved[0]?.href ?? '';
    await picture.decode();
    // The demo pictures contain their frame number, so the pixels themselves prove which moment
    // was saved.
    expect(readFrameNumber(pixelsOf(picture))).toBe(frameNumberAt(start.getTime(), 15));
    await expect.poll(async () => (await demo.openSearches()).search).toBe(1);
  },
);

test('a search that the web service has lost is there again by itself, with all that the user has made of it', async () => {
  const { demo, look } = await searchTwo();
  await expect.poll(() => textsOf('#PlayStat')).toEqual(['Paused']);
  publish('setVideoExportStartTime', minute(2));
  publish('setVideoExportEndTime', minute(4));
  const { searched } = state;
  await demo.endSessions();
  publish('updateSearchFramesForTime', minute(5)); // that frame can't be had any more
  // Another object in `state.searched` shows that the search was really made anew, and the checks
  // below don't see the old one.
  await expect.poll(() => state.searched).not.toBe(searched);
  // The address starts at 0 as before, and the export at 2, where the user had put it.
  expect(look()).toEqual({ ...allAre(['Camera 1', 'Camera 2']), from: [0, 2] });
  await expect.poll(() => demo.openSearches()).toEqual({ metadata: 1, search: 1, thumbnails: 0 });
});

/** How many panels show what a selector finds. */
const countPanels = (selector: string) =>
  [...panels.children].filter((panel) => panel.matches(selector) || panel.querySelector(selector)).length;

test.each([
  { seen: 'a frame', from: 5, selector: '.hasVideo', isHeld: true, text: 'Loading…' },
  { seen: '"No Video"', from: 9.9, selector: '.noVideoOsd', isHeld: false, text: 'No Search' },
])(
  "who comes back from live video to $seen that can't be played finds it there",
  async ({ from, selector, isHeld, text }) => {
    const { demo } = await searchTwo();
    // Held only for the first case, where the frame can be seen while the playable search is still
    // awaited.
    if (isHeld) await demo.hold(urls.search);
    publish('setSearchPosition', minute(from), false);
    // Both panels must show it before the mode changes, or coming back would prove nothing.
    await expect.poll(() => [countPanels(selector), ...textsOf('#PlayStat')]).toEqual([2, text]);
    publish('modeChange', mode.live);
    publish('modeChange', mode.search);
    await expect.poll(() => countPanels(selector)).toBe(2);
  },
);

test('thumbnails come back when the web service has lost them while the user looked at live video', async () => {
  const { demo } = await searchTwo();
  publish('searchModeChange', searchMode.thumbnail);
  await input('Camera 2').click();
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  const isBlank = (canvas: HTMLCanvasElement) => {
    const { width, height } = canvas;
    const pixels =
      width && height ? canvas.getContext('2d')?.getImageData(0, 0, width, height).data : undefined;
    // Leaves out every fourth value, the opacity, so a black canvas counts as blank. So does one
    // without a size, whose pixels can't be read.
    return !pixels?.some((value, index) => index % 4 < 3 && value > 0);
  };
  const countPictures = () =>
    [...panels.querySelectorAll('canvas')].filter((canvas) => !isBlank(canvas)).length;
  await expect.poll(countPictures).toBe(9);
  publish('modeChange', mode.live);
  // Ended while live video is shown, so the loss can only be noticed on the way back.
  await demo.endSessions();
  publish('modeChange', mode.search);
  await expect.poll(countPictures).toBe(9);
});

/** How the search goes, after all that has failed was asked for at once. */
const hurryOn = () => {
  // Runs at each poll, so every new failure is followed by another attempt without its pause.
  hurry();
  return textsOf('#PlayStat');
};

test.each([urls.metadata, urls.search])(
  'while %s fails again and again, the user is told, and the search comes as soon as it can',
  async (path) => {
    const { demo, look } = await searchTwo();
    await demo.answer(path, { status: 500 });
    publish('shiftSearch', 'shiftLeft');
    await expect.poll(hurryOn).toEqual(['Loading has failed']);
    await demo.release(path);
    await expect.poll(hurryOn).toEqual(['Paused']);
    // The shift asked for during the failures isn't lost: it arrives once, as -5.
    expect(look()).toEqual(allAre(['Camera 1', 'Camera 2'], -5));
  },
);

/** Searches again, with little patience, and expects the advice to search less at once. Then nobody is in a hurry any more. */
async function runOutOfTime(go: () => unknown) {
  const { openingTimeout } = config;
  // Called in the middle of the test and again at its end; setting the same value twice does no
  // harm.
  const calmDown = () => {
    config.openingTimeout = openingTimeout;
  };
  onTestFinished(calmDown);
  config.openingTimeout = 500;
  await go();
  await expect.element(page.getByText(/span a smaller time range/)).toBeVisible();
  // Comes before the click, so that whatever is tried again has the usual time.
  calmDown();
  await page.getByRole('button', { name: 'OK' }).click();
}

const goBack = async () => {
  publish('setSearchPosition', minute(5), false);
  // The step back has to start from a search that stands at minute 5, with frames before it.
  await expect.poll(() => textsOf('#PlayStat')).toEqual(['Paused']);
  publish('slowDownSearch', -1);
};
const shift = () => publish('shiftSearch', 'shiftLeft');
/**
 * The request itself succeeds, but its answer doesn't say how the search is doing.
 */
const unknown = { body: { success: true, status: { status: SearchStatusType.unknown } } };

test.each([
  { what: 'what was recorded', path: urls.metadata, answer: { fault: 'silence' }, go: shift },
  { what: 'the search', path: urls.search, answer: { fault: 'silence' }, go: shift },
  { what: 'the search', path: urls.search, answer: { status: 504 }, go: shift },
  { what: 'the last frame before', path: urls.searchStatus, answer: unknown, go: goBack },
] as const)(
  'where a recorder needs too long for $what ($answer), the user is advised to shorten the search, and may try again',
  async ({ path, answer, go }) => {
    const { demo } = await searchTwo();
    await demo.answer(path, answer);
    await runOutOfTime(go);
    await demo.release(path);
    // Playing shows that the search works again: normal speed is 100 hundredths, which is
    // displayed as 1x.
    publish('changePlayState', playState.play);
    await expect.poll(() => textsOf('#PlayStat')).toEqual(['1x']);
  },
);

test('where a recorder needs too long for thumbnails, the user is advised as well, and may try again', async () => {
  const { demo } = await searchTwo();
  const searchOne = () => page.getByRole('button', { name: 'Search', exact: true }).click();
  publish('searchModeChange', searchMode.thumbnail);
  await input('Camera 2').click();
  await demo.answer(urls.thumbnail, { fault: 'silence' });
  await runOutOfTime(searchOne);
  await demo.release(urls.thumbnail);
  // The same click that ran out of time now has to open the thumbnails.
  await searchOne();
  await expect.poll(async () => (await demo.openSearches()).thumbnails).toBe(1);
});
