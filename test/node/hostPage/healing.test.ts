/*
 * Lets the demo web service fail, fall silent or restart, and checks that the viewer and its host
 * page recover without help. A test changes the answers through `demo`, waits for what the page
 * shows and then counts the requests that have arrived. `forgetRequests` marks the moment from
 * which they count. Time is hurried in two ways: the page's clock is moved by Playwright, and the
 * viewer's own pauses are scaled by its global `MS_IN_SECONDS`.
 */
import { expect, onTestFinished, test } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import { startHostPage } from '../../../demo/hostPage/startHostPage';
import type { Answer } from '../../../demo/steering';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { openPage } from '../openPages';
import { DEPOT, FRONT_DOOR, findViewer, frames, logIn, openHostPage, play, pollFast } from './openHostPage';

test.each([
  { told: 'an empty answer', noFrame: 'empty' },
  { told: 'a picture of one pixel', noFrame: 'pixel' },
] as const)(
  'a frame that fails is told and asked for again, and a gap, of which $told tells, is no failure',
  async ({ noFrame }) => {
    const { demo, page, viewer } = await openHostPage('?wait');
    demo.setNoFrame(noFrame);
    await viewer.locator('canvas').waitFor();
    demo.answer(urls.legacyGetFrame, { status: 503 });
    await viewer.getByText('The picture could not be loaded. Trying again.').waitFor();
    demo.release(urls.legacyGetFrame);
    await expect.poll(() => viewer.locator('#errorSpan').textContent()).toBe('');

    // An hour ago, in whole seconds. The recording covers the first two seconds from where the
    // viewer begins and ends 28 seconds before the wanted time, so that playing runs into the gap.
    const time = Math.floor(Date.now() / 1000) * 1000 - 3_600_000;
    const start = time - 30_000; // where the viewer begins
    demo.setRecordings(DEPOT, { camera: FRONT_DOOR }, [{ start, end: start + 2000, flags: 1 }]);
    await play(page, time);
    await viewer.getByText('There is no picture at this time.').waitFor();
  },
);

test('a frame that never comes is asked for again, and the clock stands as long as the picture does', async () => {
  const { demo, page, viewer } = await openHostPage('?wait');
  const clock = viewer.locator('#cameraTime');
  await expect.poll(() => clock.textContent()).not.toBe('');
  demo.hold(urls.legacyGetFrame);
  demo.forgetRequests();
  // Counts from `forgetRequests` on, so these are requests made while no frame is answered.
  const countFrames = () => frames(demo).length;
  await pollFast(page, countFrames).toBeGreaterThan(2);
  // Read after repeated requests, since a frame that was already under way may still have moved
  // the clock.
  const time = await clock.textContent();
  await pollFast(page, countFrames).toBeGreaterThan(3);
  expect(await clock.textContent()).toBe(time);
  await viewer.getByText('The picture could not be loaded. Trying again.').waitFor();
  demo.release(urls.legacyGetFrame);
  await pollFast(page, () => clock.textContent()).not.toBe(time);
});

test('a list that never comes is asked for again and again, and the viewer goes on once it is there', async () => {
  const { demo, viewer } = await openHostPage('?wait');
  await viewer.locator('canvas').waitFor();
  // A second of the viewer now lasts 20 ms, so that time-outs of 5, 10, 15 and 20 seconds take one
  // second in all instead of 50.
  await viewer.evaluate('MS_IN_SECONDS = 20');
  demo.hold(urls.getCameraList);
  demo.forgetRequests();
  // A message may be replaced before a look from outside finds it, so an observer writes them all
  // down. It has to be in place before `loadCamera` runs.
  await viewer.evaluate(`messages = [];
    new MutationObserver(() => messages.push(document.getElementById('errorSpan')?.textContent))
      .observe(document.getElementById('liveVideoSpan'), { childList: true, subtree: true });
    loadCamera()`);
  await viewer.getByText('[getCameraList] has failed.', { exact: true }).waitFor();
  const messages = await viewer.evaluate<string[]>('messages.filter(Boolean)');
  // The set drops repeated messages but keeps the order in which they first came, so the growth of
  // the time-outs is checked too.
  expect([...new Set(messages)]).toEqual([
    ...[5, 10, 15, 20].map((seconds) => `[getCameraList] timed out (${seconds} seconds). Retrying.`),
    '[getCameraList] has failed.',
  ]);
  // Four time-outs are told before the failure, so that more than five requests mean that asking
  // goes on after that message.
  await expect.poll(() => demo.requests(urls.getCameraList).length).toBeGreaterThan(5);
  await viewer.evaluate('messages = []; loadCamera()');
  await viewer.waitForFunction("messages.join('').includes('timed out (5 seconds)')"); // a new start has no failures yet
  await viewer.evaluate('MS_IN_SECONDS = 1000'); // from here on, an answer has time to come
  demo.release(urls.getCameraList);
  await expect.poll(() => viewer.locator('#errorSpan').textContent()).toBe('');
});

test.each([
  { wanted: 'live video', path: urls.legacyGetFrame, mostRefusals: 10, start: '' },
  {
    wanted: 'a recording',
    path: urls.search,
    mostRefusals: 1,
    start: "pageArgs = { time: '2001-01-01T00:00:00Z' }; initPlayback()",
  },
])('$wanted comes with the log-in that the host page has by now', async ({ path, mostRefusals, start }) => {
  // Without "?wait", and with a log-in on the host page, whose session is then ended.
  const { demo, page } = await openHostPage();
  await logIn(page);
  const viewer = await findViewer(page);
  demo.endSessions();
  // The host page changes its wish first, and the requests are forgotten afterwards, so that the
  // index below counts from the change.
  await page.evaluate(`wanted.server = '${DEPOT}'`);
  demo.forgetRequests();
  await viewer.evaluate(start);
  // Tells the requests that carry the depot's number, which the host page has wanted since the
  // change.
  const isNew = ({ query }: { query: [string, string][] }) => Object.fromEntries(query).s === `${DEPOT}`;
  await pollFast(page, () => demo.requests(path).some(isNew)).toBe(true);
  // The index is the number of requests that went out before the first new one. The poll above has
  // made sure that there is one, since -1 would pass here as well.
  expect(demo.requests(path).findIndex(isNew)).toBeLessThanOrEqual(mostRefusals);
});

test('of the requests of a host page, those are made again that nobody has answered', async () => {
  const { page, viewer } = await openHostPage('?wait');
  await viewer.locator('canvas').waitFor();
  // Three handlers are set, and each reset follows directly on the one it is meant for. The reset
  // after "answered last" must not take "silent" along, which was set earlier and has had no
  // answer.
  await viewer.evaluate(`retried = [];
    const ask = (name) => setXSSErrorHandler(name, () => retried.push(name));
    ask('answered');
    resetXSSErrorHandler();
    ask('silent');
    ask('answered last');
    resetXSSErrorHandler()`);
  // Runs the timers that are due within ten seconds, so that a handler left over gets its turn.
  await page.clock.runFor(10_000);
  expect(await viewer.evaluate('retried')).toEqual(['silent']);
});

test('questions for the camera and for the key that never end leave the picture alone', async () => {
  const { demo, viewer } = await openHostPage('?wait');
  await viewer.locator('canvas').waitFor();
  // The page's functions are replaced: messages are collected instead of shown, and a failed
  // picture is asked for again after 10 ms, without the viewer's longer pauses.
  await viewer.evaluate(`MS_IN_SECONDS = 100; messages = []; displayErrorSpan = (text) => messages.push(text);
    onImageError = () => setTimeout(loadImage, 10, false)`);
  for (const path of [urls.getCameraList, urls.resourceKey]) demo.hold(path);
  demo.forgetRequests();
  demo.answer(urls.legacyGetFrame, { status: 503 });
  // The failing frames lead the viewer to ask for the cameras, which is held and so stays open.
  await expect.poll(() => demo.requests(urls.getCameraList)).toHaveLength(1);
  demo.release(urls.legacyGetFrame);
  // Waits until that open question has been counted as an error, so that the frames below are
  // those that come after it.
  await viewer.waitForFunction('XSSRequestErrorCount === 1');
  demo.forgetRequests();
  await expect.poll(() => frames(demo).length).toBeGreaterThan(3);
  expect((await viewer.evaluate<string[]>('messages')).join('')).toBe('');
  expect(demo.requests(urls.resourceKey)).toEqual([]);
});

test('a log-in on the host page is renewed once its recorder has restarted, and the same camera comes back', async () => {
  const { demo, page } = await openHostPage();
  await logIn(page);
  const camera = page.getByRole('button', { name: 'Container Yard' });
  await camera.click();
  // Ending the sessions plays the restart: the log-in of the host page is no longer known to the
  // web service.
  demo.endSessions();
  demo.forgetRequests();
  await page.clock.fastForward(20_000);
  // One session, and not several: the renewed log-in must not be made twice.
  await expect.poll(() => demo.openSessions(DEPOT)).toBe(1);
  await expect.poll(() => camera.getAttribute('aria-current')).toBe('true');
  await findViewer(page);
});

test.each<Answer>([{ status: 500 }, { lists: 'empty' }])(
  'the host page waits where lists fail at first: %o',
  async (failure) => {
    // `openHostPage` would load the page at once, but here the failures have to be set before it
    // asks for its first list.
    const demo = await DemoService.start();
    onTestFinished(() => demo.stop());
    const hostPage = await startHostPage(demo.url);
    onTestFinished(() => hostPage.stop());
    const page = await openPage(demo);
    for (const path of [urls.getServerList, urls.getCameraList]) demo.answerOne(path, failure);
    // Installed before the page is loaded, so that its first timers already obey the clock that
    // `pollFast` moves.
    await page.clock.install();
    await page.goto(hostPage.url);
    await page.getByText('Asking for the systems.').waitFor();
    await pollFast(page, () => page.getByText('Asking for the cameras.').isVisible()).toBe(true);
    await pollFast(page, () => page.getByRole('button', { name: 'Front Door' }).isVisible()).toBe(true);
  },
);

test('another camera comes at once after a restart of the web service, which has another key then', async () => {
  const { demo, page, viewer } = await openHostPage('?wait');
  await viewer.locator('canvas').waitFor();
  demo.endSessions();
  await viewer.evaluate('MS_IN_SECONDS = 60_000'); // no pause of the viewer ends within this test
  await page.getByRole('button', { name: 'Reception' }).click();
  // With a second stretched to a minute, this is reached in time only if the viewer gets the new
  // key without pausing.
  await viewer.waitForFunction("camera.name === 'Reception'");
});

test('the picture comes back where a function of the host page has given it up', async () => {
  const { demo, page, viewer } = await openHostPage('?wait');
  // This replacement doesn't ask for a picture again, so the frames counted below must come from
  // elsewhere in the viewer.
  await viewer.evaluate('onImageError = () => { hasGivenUp = true; }');
  demo.answer(urls.legacyGetFrame, { status: 503 });
  await viewer.waitForFunction('window.hasGivenUp');
  demo.release(urls.legacyGetFrame);
  demo.forgetRequests();
  await pollFast(page, () => frames(demo).length).toBeGreaterThan(3);
});
