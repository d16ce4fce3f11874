/*
 * Plays through what a user or a host page does with the viewer: live video, recordings, presets,
 * changes of recorder or web service, and leaving the page and coming back. A test acts through
 * buttons or by setting the viewer's globals within its frame. It then polls the demo web service
 * for frames, open searches and sessions, mostly after `forgetRequests`, so that older requests
 * don't count. `MS_IN_SECONDS` makes the viewer's pauses short, or so long that none ends during a
 * test. Pages that name no recorder are opened by `openWithoutRecorder`, the others by
 * `openHostPage`.
 */
import { expect, onTestFinished, test } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import { startHostPage } from '../../../demo/hostPage/startHostPage';
import type { RecorderName } from '../../../demo/steering';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { openPage } from '../openPages';
import {
  DEPOT,
  FRONT_DOOR,
  findViewer,
  frames,
  logIn,
  openHostPage,
  play,
  pollFast,
  record,
  searchesShown,
  YARD,
} from './openHostPage';

// Both ways of loading the viewer have to pass the same steps.
test.each([{ query: '' }, { query: '?wait' }])(
  'with "$query" the viewer shows live video, then a recording, and ends what it has opened',
  async ({ query }) => {
    const { demo, page, viewer } = await openHostPage(query);
    await viewer.locator('canvas').waitFor();
    const time = record(demo);

    await play(page, time);
    await expect.poll(() => searchesShown(demo).size).toBe(1);
    // For a wanted time of 12:00:00, the search runs from 11:59:30 to 12:05:00. `record` gives
    // whole seconds, so the milliseconds are ".000", which the request leaves out.
    const [search] = demo.requests(urls.search);
    expect(Object.fromEntries(search?.query ?? [])).toMatchObject({
      start: new Date(time - 30_000).toISOString().replace('.000', ''),
      end: new Date(time + 300_000).toISOString().replace('.000', ''),
    });
    expect(demo.openSearches().search).toBe(1);
    const clock = new Date(time).toLocaleDateString('en-US', { dateStyle: 'full' });
    await viewer.getByText(clock).waitFor();

    await page.getByRole('button', { name: 'Live' }).click();
    // Turning to live video has to close the search, and not just stop asking for its frames.
    await expect.poll(() => demo.openSearches().search).toBe(0);
    await play(page, time);
    await expect.poll(() => searchesShown(demo).size).toBe(2); // before, the page can't know what it has opened
    // Leaving the page is the other way in which a search ends. It is done while the second one is
    // open.
    await page.goto('about:blank');
    await expect.poll(() => demo.openSearches().search).toBe(0);
    await expect.poll(() => demo.requests(urls.logout).length).toBe(3);
  },
);

test('a viewer that is unloaded in a page that stays asks for nothing more, until it is started again', async () => {
  const { demo, page, viewer } = await openHostPage();
  await expect.poll(() => frames(demo).length).toBeGreaterThan(2);
  await viewer.evaluate('unloadViewer()');
  await page.clock.runFor(1000); // what was under way has arrived
  // The page around it asks for the key all the time.
  const byViewer = () => demo.requests().filter(({ path }) => path !== urls.resourceKey);
  // A count and not zero, since the requests before the unloading remain in the record.
  const asked = byViewer().length;
  for (let minute = 0; minute < 5; minute++) await page.clock.runFor(60_000);
  expect(byViewer()).toHaveLength(asked);

  await viewer.evaluate('loadCamera()');
  // `asked` counts the frames along with the viewer's other requests, so the frames alone can
  // exceed it only once new ones have come.
  await expect.poll(() => frames(demo).length).toBeGreaterThan(asked);
});

test('a log-in opens the presets, which turn the camera, and ends with the page', async () => {
  const { demo, page } = await openHostPage();
  await logIn(page);
  expect(demo.openSessions(DEPOT)).toBe(1);
  const viewer = await findViewer(page);
  // Shortens the pause before the viewer asks again after the refusal that is set next.
  await viewer.evaluate('MS_IN_SECONDS = 50');
  // A PTZ request is refused, and yet the preset has to be there to choose in the end.
  demo.answerOne(urls.ptz, { body: { success: false } });
  await page.getByRole('button', { name: 'Container Yard' }).click();
  await page.getByLabel('Preset').selectOption('Weighbridge');
  // An array has to match in length as well, so this also means that the preset was sent once.
  await expect.poll(() => demo.ptzCommands()).toMatchObject([{ camera: 2049, kind: 'preset' }]);
  await page.goto('about:blank');
  await expect.poll(() => demo.openSessions(DEPOT)).toBe(0);
  // Gathers the query values of the requests up to here, with the log-in and the log-out. The
  // password must not be among them, since addresses are easily written to logs.
  const inAddresses = demo.requests().flatMap(({ query }) => query.map(([, value]) => value));
  expect(inAddresses).not.toContain('harbour');
});

test.each([
  {
    wanted: 'an unknown camera',
    state: { camera: '9' },
    message: 'The camera was not found.',
  },
  { wanted: 'an unreadable time', state: { time: 'noon' }, message: '"noon" is no time that can be shown.' },
  {
    wanted: 'a time without recordings',
    state: { time: '2001-01-01T00:00:00Z' },
    message: 'Nothing was recorded at that time.',
  },
])('$wanted is told, and no live video stands in for it', async ({ state, message }) => {
  const { demo, page, viewer } = await openHostPage('?wait');
  await viewer.locator('canvas').waitFor();
  // The wish lives in the host page and `showWanted` in the viewer, hence one call for the page
  // and one for the frame.
  await page.evaluate(`Object.assign(wanted, ${JSON.stringify(state)})`);
  await viewer.evaluate('showWanted()');
  await viewer.getByText(message, { exact: true }).waitFor();
  // The time of the live picture seen before must not stay beside the message.
  expect(await viewer.locator('#cameraTime').textContent()).toBe('');
  await expect.poll(() => demo.openSearches().search).toBe(0);
  demo.forgetRequests();
  await viewer.evaluate(`isPaused = false; loadImage(); fetch(kz_URL + '${urls.version}')`); // a frame would be first
  expect(frames(demo)).toEqual([]);
});

/** A host page that names the first camera of the warehouse, and no recorder. */
async function openWithoutRecorder(demo: DemoService) {
  // Takes over the stopping of the service, so callers don't register it themselves.
  onTestFinished(() => demo.stop());
  const hostPage = await startHostPage(demo.url);
  onTestFinished(() => hostPage.stop());
  const page = await openPage(demo);
  // The viewer's script is changed on its way to the browser, so the route has to be there before
  // the page is opened.
  await page.route('**/viewer.js', async (route) => {
    const response = await route.fetch();
    const script = await response.text();
    // `replace` leaves the script as it is where it doesn't find the text. Whoever changes these
    // two places in `viewer.js` has to change them here too, or the page goes on naming its
    // recorder or another camera.
    const body = script
      .replace('function getServerList', 'function nameServer')
      .replace("vmsCameraUID = ''", "vmsCameraUID = '771'");
    await route.fulfill({ response, body });
  });
  await page.clock.install();
  await page.goto(`${hostPage.url}?wait`);
  // A locator, and not what `findViewer` gives: that would wait for a camera, while some of these
  // tests expect a message instead. Tests that need the frame call `findViewer` themselves.
  return { page, viewer: page.frameLocator('iframe') };
}

/**
 * Playwright takes a text between slashes as a regular expression, so the message may say anything
 * between the two parts.
 */
const SEVERAL = 'text=/several recorders.*s_I/';

// The camera that the page names belongs to the warehouse, so it can be shown where that is the
// only recorder. With two, the viewer must not choose, even though one of them has the camera.
test.each<{ recorders: RecorderName[]; seen: string }>([
  { recorders: ['warehouse'], seen: 'canvas' },
  { recorders: ['depot', 'warehouse'], seen: SEVERAL },
])('a page that names no recorder sees the only one, and never one of several: $recorders', async (given) => {
  const demo = await DemoService.start({ recorders: given.recorders });
  const { viewer } = await openWithoutRecorder(demo);
  await viewer.locator(given.seen).waitFor();
  // With one recorder, this waits for the first frame. With two, it holds from the start, and the
  // message awaited above shows that the viewer has made up its mind.
  await expect.poll(() => frames(demo).length > 0).toBe(given.recorders.length === 1);
});

// The order decides what is seen first, since at first only the first recorder is listed: the
// warehouse has the camera that the page names, the depot doesn't.
test.each<{ recorders: RecorderName[]; seen: string }>([
  { recorders: ['warehouse', 'depot'], seen: 'canvas' },
  { recorders: ['depot', 'warehouse'], seen: 'text=The camera was not found.' },
])(
  'the only recorder of a web service that is starting is let go once it lists another: $recorders',
  async (given) => {
    const demo = await DemoService.start({ recorders: given.recorders });
    demo.answer(urls.getServerList, { lists: 'first' });
    const { page, viewer } = await openWithoutRecorder(demo);
    await viewer.locator(given.seen).waitFor();
    // Without a second argument, the usual answer is back, which lists both recorders.
    demo.answer(urls.getServerList);
    await pollFast(page, () => viewer.locator(SEVERAL).count()).toBe(1);
    demo.forgetRequests();
    // Time for a viewer that still clings to the first recorder to ask for another frame.
    await page.clock.runFor(20_000);
    expect(frames(demo)).toEqual([]);
  },
);

/** For tests in which whatever the viewer has to wait for counts as never coming. */
const NO_PAUSE_ENDS = 'MS_IN_SECONDS = 60_000';

// Two things that a host page may do differently: a key of "-1" instead of a real one, and the
// camera as the number 771 instead of the text "771".
test.each([
  { does: 'sets no key', state: "kzweb.key = '-1'" },
  { does: 'names its camera by a number', state: 'vmsCameraUID = 771' },
])('a page that $does has its picture at once', async ({ state }) => {
  const demo = await DemoService.start({ recorders: ['warehouse'] });
  const { page } = await openWithoutRecorder(demo);
  const viewer = await findViewer(page);
  // The long second is set before the start, so a viewer that first fails and tries again after a
  // pause doesn't get its camera in time.
  await viewer.evaluate(`${NO_PAUSE_ENDS}; ${state}; loadCamera()`);
  await viewer.waitForFunction('camera !== -1');
});

test('a page that turns to another web service has its picture at once, of the only recorder there', async () => {
  const demo = await DemoService.start({ recorders: ['warehouse'] });
  const { page } = await openWithoutRecorder(demo);
  const viewer = await findViewer(page);
  // The other service has the depot alone, so that the page still needs to name no recorder, but
  // does need a camera of the depot.
  const other = await DemoService.start({ recorders: ['depot'] });
  onTestFinished(() => other.stop());
  // Both lists are held, so that the test decides which answer comes first.
  for (const service of [demo, other]) service.hold(urls.getServerList);
  demo.forgetRequests();
  await viewer.evaluate(`${NO_PAUSE_ENDS}; loadCamera()`);
  await expect.poll(() => demo.requests(urls.getServerList)).toHaveLength(1);
  await viewer.evaluate(`kz_URL = '${other.url}'; vmsCameraUID = '${FRONT_DOOR}'; loadCamera()`);
  await expect.poll(() => other.requests(urls.getServerList)).toHaveLength(1);
  demo.release(urls.getServerList); // too late
  // A round trip to the first service gives its late answer time to reach the viewer, and to do
  // its harm, before the right one is released.
  await viewer.evaluate(`fetch('${demo.url}${urls.version}')`);
  other.release(urls.getServerList);
  await expect.poll(() => frames(other).length).toBeGreaterThan(0);
});

test('a search ends at the web service that has opened it, also when the page turns to another one', async () => {
  const { demo, page, viewer } = await openHostPage('?wait');
  const other = await DemoService.start();
  onTestFinished(() => other.stop());
  await play(page, record(demo));
  await expect.poll(() => searchesShown(demo).size).toBe(1);
  // The address changes while the search is open, so the viewer has to remember where it was
  // opened.
  await viewer.evaluate(`kz_URL = '${other.url}'; loadCamera()`);
  await expect.poll(() => demo.openSearches().search).toBe(0);
  // A log-out sent to the new service would leave the search open at the old one.
  expect(other.requests(urls.logout)).toEqual([]);
});

test('a picture goes on without its presets, also while a recording is searched', async () => {
  const { demo, page } = await openHostPage();
  await logIn(page);
  const viewer = await findViewer(page);
  // Short seconds let the time-outs pass quickly, and the observer keeps messages that are soon
  // replaced.
  await viewer.evaluate(`MS_IN_SECONDS = 50; messages = [];
    new MutationObserver(() => messages.push(document.getElementById('errorSpan')?.textContent))
      .observe(document.getElementById('liveVideoSpan'), { childList: true, subtree: true })`);
  // From here on, the question for the presets gets no answer until the end of the test.
  demo.hold(urls.ptz);
  await page.getByRole('button', { name: 'Container Yard' }).click();
  await expect.poll(() => demo.requests(urls.ptz)).toHaveLength(1);
  demo.forgetRequests();
  const manyFrames = 60; // they take longer than any time-out of the viewer
  await expect.poll(() => frames(demo).length).toBeGreaterThan(manyFrames);

  const time = record(demo, YARD);
  // The first search stays without an answer too, so that the viewer has to get over it while the
  // presets are still missing.
  demo.answerOne(urls.search, { fault: 'silence' });
  await play(page, time);
  await expect.poll(() => searchesShown(demo).size).toBe(1);
  // The silence of the presets must not be told in place of the picture.
  expect((await viewer.evaluate<string[]>('messages')).join()).not.toContain('getPTZPresets');
  demo.release(urls.ptz);
  // The presets may come late: `selectOption` waits until there is one of that name.
  await page.getByLabel('Preset').selectOption('Weighbridge');
});

test('a recording that was paused goes on in its search, and in a new one as it was where that is lost', async () => {
  const { demo, page, viewer } = await openHostPage('?wait');
  await viewer.locator('canvas').waitFor();
  const time = record(demo);
  await play(page, time);
  const clock = viewer.locator('#cameraTime');
  await expect.poll(() => clock.textContent()).not.toBe('');
  await viewer.evaluate('pause()');
  // A long pause, after which the search must still be the same one.
  await page.clock.fastForward(60_000);
  demo.forgetRequests();
  // A single step, as a host page makes it: a changed address of the picture loads one more frame,
  // whose time is then asked for once.
  await viewer.evaluate('isStep = true; imgTag.src += ";step"');
  await pollFast(page, () => demo.requests(urls.time)).toHaveLength(1);
  await page.clock.runFor(5000);
  expect(demo.requests(urls.time)).toHaveLength(1); // it stands, so that there is nothing more to tell
  // The first frame after the pause fails. That alone must not cost the search, so none is started
  // below.
  demo.answerOne(urls.legacyGetFrame, { status: 503 });
  // What a host page does to play on at double speed: 200 stands for the 2 in `vcrSpeed`.
  const goOn = 'isPaused = false; vcrSpeed = 2; kzweb.playspeed(search, 200, () => {}); loadImage()';
  await viewer.evaluate(goOn);
  demo.forgetRequests();
  await expect.poll(() => frames(demo).length).toBeGreaterThan(3);
  expect(demo.requests(urls.search)).toEqual([]);

  // Now the search is really lost, together with its session.
  demo.endSessions();
  // Frames of the old search are still in the record, so a second id means that a new one is
  // playing.
  await pollFast(page, () => searchesShown(demo).size).toBe(2);
  // The new search has to be given the speed again, which was set in the old one.
  await expect.poll(() => demo.requests().map(({ path }) => path)).toContain(`${urls.speed}/200`);
});

test('a recording plays once the search works again, and goes on after a restart of the web service', async () => {
  const { demo, page, viewer } = await openHostPage('?wait');
  await viewer.locator('canvas').waitFor();
  const time = record(demo);
  // Searches are refused until `release`, after which the viewer has to try again by itself.
  demo.answer(urls.search, { body: { success: false } });
  await play(page, time);
  await viewer.getByText('[startSearch] has failed.', { exact: true }).waitFor();
  demo.release(urls.search);
  await pollFast(page, () => searchesShown(demo).size).toBe(1);
  await expect.poll(() => viewer.locator('#errorSpan').textContent()).toBe('');

  const clock = viewer.locator('#cameraTime');
  // Waits until a time was shown, since the new search must go on from there.
  await expect.poll(() => clock.textContent()).not.toBe('');
  demo.endSessions();
  // Two ids again: that of the lost search and that of its successor.
  await pollFast(page, () => searchesShown(demo).size).toBe(2);
  const starts = demo
    .requests(urls.search)
    .map(({ query }) => Date.parse(Object.fromEntries(query).start ?? ''));
  expect(starts.at(-1)).toBeGreaterThanOrEqual(time - 30_000); // and never before what was seen already
});

test.each([
  { shown: 'live video', isRecording: false, isPaused: false },
  { shown: 'a recording', isRecording: true, isPaused: false },
  { shown: 'a paused recording', isRecording: true, isPaused: true },
])(
  'after "Back", $shown is there again in a page that the browser has kept',
  async ({ isRecording, isPaused }) => {
    const { demo, page, viewer } = await openHostPage('?wait');
    await viewer.locator('canvas').waitFor();
    const time = record(demo);
    if (isRecording) {
      await play(page, time);
      await expect.poll(() => searchesShown(demo).size).toBe(1);
    }
    if (isPaused) await viewer.evaluate('pause()');
    // Plays what the browser does when it keeps a page and brings it back: `persisted` tells a
    // page that it wasn't loaded anew.
    const change = (name: string) =>
      viewer.evaluate(`dispatchEvent(new PageTransitionEvent('${name}', { persisted: true }))`);
    await change('pagehide');
    await viewer.evaluate("imgTag.removeAttribute('src')"); // the browser ends what a page is loading
    // A kept page may never come back, so its search is ended when it is hidden.
    await expect.poll(() => demo.openSearches().search).toBe(0);
    demo.forgetRequests();
    await change('pageshow');
    // A paused recording needs one frame to be seen again; anything else has to run on.
    await expect.poll(() => frames(demo).length).toBeGreaterThan(isPaused ? 0 : 3);
    // The record was emptied while the page was hidden, so this is the one search opened on the
    // return, or none for live video.
    expect(searchesShown(demo).size).toBe(isRecording ? 1 : 0);
    await viewer.waitForFunction(`isPaused === ${isPaused}`);
  },
);

test('after "Back", the time is searched that was wanted last, and not the one that was seen before', async () => {
  const { demo, page, viewer } = await openHostPage('?wait');
  await viewer.locator('canvas').waitFor();
  const time = record(demo);
  await play(page, time);
  await expect.poll(() => viewer.locator('#cameraTime').textContent()).not.toBe('');
  // The search for the new time stays open, so the clock still shows the old one when the page is
  // hidden.
  demo.hold(urls.search);
  demo.forgetRequests();
  // Five minutes after the time seen so far, so the starts of the two possible searches lie far
  // apart.
  const wanted = new Date(time + 300_000).toISOString();
  await viewer.evaluate(`pageArgs = { time: '${wanted}' }; initPlayback()`);
  for (const name of ['pagehide', 'pageshow']) {
    await viewer.evaluate(`dispatchEvent(new PageTransitionEvent('${name}', { persisted: true }))`);
  }
  await expect.poll(() => demo.requests(urls.search)).toHaveLength(2);
  const starts = demo.requests(urls.search).map(({ query }) => Object.fromEntries(query).start);
  // The first search was for the time wanted last. If the viewer resumed from its clock, the
  // second one would start minutes earlier.
  expect(starts[1]).toBe(starts[0]);
});

test('after "Back", a viewer whose log-in has ended with the page is loaded anew', async () => {
  const { page } = await openHostPage();
  await logIn(page);
  const viewer = await findViewer(page);
  const change = (name: string) =>
    viewer.evaluate(`dispatchEvent(new PageTransitionEvent('${name}', { persisted: true }))`);
  await change('pagehide');
  // Waited for before "pageshow" is sent, or the reload could be over before anybody listens. A
  // frame stays the same object when it is loaded anew.
  const reload = page.waitForEvent('framenavigated', (frame) => frame === viewer);
  await change('pageshow');
  await reload;
});

test('a host page turns to recordings and back to live video with functions of its own', async () => {
  const { demo, viewer } = await openHostPage('?wait');
  await viewer.locator('canvas').waitFor();
  const time = Math.floor(Date.now() / 1000) * 1000 - 3_600_000;
  const dayBefore = time - 24 * 3_600_000;
  // Two recordings a day apart, both from a minute before their time to ten minutes after it, so
  // that the date shown tells which of them is playing.
  demo.setRecordings(
    DEPOT,
    { camera: FRONT_DOOR },
    [dayBefore, time].map((start) => ({ start: start - 60_000, end: start + 600_000, flags: 1 })),
  );
  await viewer.evaluate('golive()');
  const wish = (wanted: number) =>
    `pageArgs = { time: '${new Date(wanted).toISOString()}' }; initPlayback();`;
  // Both wishes go out in one call, so the second one is made before the first can be answered.
  await viewer.evaluate(wish(dayBefore) + wish(time)); // the answer to the first one comes too late
  await expect.poll(() => searchesShown(demo).size).toBe(1);
  const date = new Date(time).toLocaleDateString('en-US', { dateStyle: 'full' });
  await viewer.getByText(date).waitFor();
  // A search that the first wish may have opened must not be left behind.
  expect(demo.openSearches().search).toBe(1);

  // A frame of a recording names its search, a live one doesn't.
  const isLive = ({ query }: { query: [string, string][] }) => !Object.fromEntries(query).search_id;
  demo.forgetRequests();
  // The time 0 is the first moment of 1970, for which there is no recording.
  await viewer.evaluate(wish(0));
  await viewer.getByText('Nothing was recorded at that time.').waitFor();
  await viewer.evaluate(`printDate(); loadImage(false); fetch(kz_URL + '${urls.version}')`); // a frame would be first
  expect(frames(demo).filter(isLive)).toEqual([]);

  demo.forgetRequests();
  await viewer.evaluate(wish(time));
  await expect.poll(() => searchesShown(demo).size).toBe(1);
  // A host page's own way back to live video: it lets go of the search by setting -1.
  await viewer.evaluate('search = -1; isPaused = false; loadImage()');
  // The last three, since frames of the recording come before them. The poll above has made sure
  // that there are some; an empty list would pass.
  await expect.poll(() => frames(demo).slice(-3).every(isLive)).toBe(true);
});

// Among the paths are a lone percent sign, which can't be decoded, and a query with two slashes.
test.each(['', '/', '/..', '%', '?a=//b'])('the sample page outlives a request for "/%s"', async (path) => {
  const hostPage = await startHostPage('http://127.0.0.1:1/');
  onTestFinished(() => hostPage.stop());

  // Whatever this is answered with doesn't matter, as long as the server is still there for the
  // next request.
  await fetch(hostPage.url + path);
  expect((await fetch(hostPage.url)).status).toBe(200);
});

test('the viewer asks for hardly any live frames while nobody sees the page, and goes on when it is seen', async () => {
  const { demo, page, viewer } = await openHostPage('?wait');
  await viewer.locator('canvas').waitFor();
  // A property of the document itself covers the one it inherits. It is configurable, so that
  // deleting it below brings the real value back.
  await viewer.evaluate("Object.defineProperty(document, 'hidden', { configurable: true, value: true })");
  await page.clock.runFor(1000); // the last frame may be under way
  demo.forgetRequests();
  // In steps of a second, so that answers from the network can arrive between them and lead to the
  // next request, as they would in real time.
  for (let second = 0; second < 90; second += 1) await page.clock.runFor(1000);
  expect(frames(demo).length).toBeOneOf([1, 2]);
  await viewer.evaluate('delete document.hidden');
  // No event tells the viewer of the change here, so it has to notice by looking at
  // `document.hidden` again.
  await pollFast(page, () => frames(demo).length).toBeGreaterThan(5);
});
