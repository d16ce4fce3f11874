/*
 * Exports recordings from a demo system through the real dialog, from the message that opens it to
 * the finished files. `search` loads a system and tells the state of a search; the tests then
 * publish what a tool bar or an address would, press the buttons, and compare the page, the
 * messages on the bus and the requests that the demo has received. The demo can hold, refuse or
 * fail single steps, which puts an export into states that otherwise pass too quickly. As page,
 * state and bus are shared, a test has to close its dialog before the next begins.
 */
import { Clock } from '@brinmoor/recordings';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { type Locator, page, userEvent } from 'vitest/browser';
import { readVideoFile } from '../../../../../demo/testing/readVideoFile';
import { playHabit } from '../../../../../test/browser/playHabit';
import { stopTimers } from '../../../../../test/browser/stopTimers';
import { openFromHomeScreen } from '../../../../../test/inside/habits/homeScreen';
import { videoExportStatusTypes } from '../../../api-v2/head/states';
import { urls } from '../../../api-v2/head/urls';
import { Metadata, MetadataInformation } from '../../../api-v2/video/Metadata';
import { MetadataItem } from '../../../api-v2/video/MetadataItem';
import { VideoExport } from '../../../api-v2/video/VideoExport';
import { publish, subscribe } from '../../core/bus';
import { dateString, timeString } from '../../core/dates';
import { mode } from '../../core/types';
import { getSystem } from '../../state/queries';
import { state } from '../../state/state';
import { loadSystem } from '../../systems/loadSystem';
import { endOpenSessions } from '../../systems/openSessions';
import { StateManager } from '../../systems/StateManager';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { tellSearched } from '../../systems/testing/tellSearched';
import { VideoExportDialog } from './VideoExportDialog';
import { VideoExportRun } from './VideoExportRun';

// One of each lasts for the whole file, since run and dialog subscribe in their constructors and
// never leave the bus. A second `VideoExportRun` would start two exports for one message.
new StateManager();
new VideoExportRun();
new VideoExportDialog();

const { exporting } = videoExportStatusTypes;

const HOUR = 3_600_000;
const MINUTE = 60_000;

/**
 * A list and not a set, so that a message told twice or in the wrong order shows.
 */
const told: string[] = [];
for (const name of ['videoExportStarted', 'videoExportComplete', 'videoExportFailed'] as const) {
  subscribe(name, () => told.push(name));
}
beforeEach(() => void told.splice(0));

/** A search of an hour by so many cameras, all of them selected. It is read by the clock of a recorder in India. */
async function search(count: number) {
  const { demo, first } = await startDemoSystems({ recorders: ['testRoom'] });
  await loadSystem(first);
  const cameras = first.cameras.slice(0, count);
  const clock = new Clock(5.5);
  // A full hour that began three hours earlier: at 14:20 UTC the search runs from 11:00 to 12:00.
  // It has ended well before the present, so nothing in it is still being recorded.
  const start = new Date(Math.floor(Date.now() / HOUR) * HOUR - 3 * HOUR);
  const at = (minutes: number) => new Date(start.getTime() + minutes * MINUTE);
  state.exportFormats = ['ps', 'mp4', 'ps_zip'];
  // Recordings end at minute 50 of the 60. The last ten minutes are a gap within the search, which
  // a later test marks.
  const recorded = [new MetadataItem(at(0), at(50), ['motion'])];
  const metadata = new Metadata(cameras.map((camera) => new MetadataInformation(camera, recorded)));
  tellSearched(cameras, { start: at(0), end: at(60), clock, metadata });
  onTestFinished(() => tellSearched([])); // or its marks would stay
  return { demo, cameras, start: start.getTime(), at, clock };
}

/**
 * `exact` heeds case and length. The question whether to cancel is answered with "Ok", an alert
 * with "OK", and "Export" must not find a longer name that contains it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });

/** Lets time pass, which is stopped otherwise, until something is there. */
const passUntil = (awaited: Locator) =>
  expect
    .poll(() => {
      // Each look moves the stopped clock by half a second, so after four of them the two seconds
      // between two questions about an export have passed.
      vi.advanceTimersByTime(500);
      return awaited.elements();
    })
    .toHaveLength(1);

test('a marked span becomes a file with just that span, which the dialog hands over and then ends', async () => {
  const { demo, cameras, start, at, clock } = await search(1);
  publish('setVideoExportStartTime', at(10));
  publish('setVideoExportEndTime', new Date(+at(11) - 1000)); // the frame at that time belongs to it
  publish('showVideoExportDialog');

  await expect.element(page.getByRole('dialog')).toHaveTextContent(`Server time (GMT+5:30)`);
  await expect.element(page.getByRole('dialog')).toHaveTextContent(timeString(at(10), clock));
  await expect.element(page.getByRole('combobox')).toHaveValue('mp4');
  // While the answer about its status is held, the export can't complete, and the progress bar
  // stays long enough to be seen.
  await demo.hold({ path: urls.videoexport, action: 'status' });
  await button('Export').click();
  await expect.element(page.getByRole('progressbar')).toBeInTheDocument();
  await demo.release(urls.videoexport);
  // The name has the start by the clock of the recorder, not of the browser. Slashes and colons
  // become hyphens, as in "GMT+5-30".
  const from = `${dateString(at(10), clock)}-${timeString(at(10), clock)} GMT+5:30`.replaceAll(/[/:]/g, '-');
  const link = page.getByRole('link', { name: `${cameras[0]?.name}-${from}.mp4` });
  await expect.element(link).toBeInTheDocument();

  const saved = await fetch((link.element() as HTMLAnchorElement).href);
  const { duration, frames } = await readVideoFile(new Uint8Array(await saved.arrayBuffer()));
  // The marks are at 10:00 and 10:59, and the second of the end mark counts in full: 60 seconds,
  // not 59.
  expect(duration).toBeCloseTo(60, 1);
  expect(frames[0]?.taken).toBe(start + 10 * MINUTE);
  expect(frames.every(({ taken }) => taken < start + 11 * MINUTE)).toBe(true);

  await page.getByRole('dialog').getByText('Close', { exact: true }).click();
  // Closing the dialog must end the export on the web service too. Its files haven't been fetched
  // through the link, so there is no reason to leave them.
  await expect.poll(() => demo.openExports()).toBe(0);
});

/** Whether the browser asks before it closes the client. */
const isAskedToStay = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));

test('the browser asks before an export is lost, and gets the files that it fetches also when the dialog is closed', async () => {
  const { demo } = await search(1);
  const ended = vi.fn();
  subscribe('videoExportEnded', ended);
  publish('showVideoExportDialog');
  await expect.element(button('Export')).toBeEnabled();
  // `dispatchEvent` returns false once a listener prevents a cancelable event. True therefore
  // means that the browser would ask.
  expect(isAskedToStay()).toBe(false);
  await button('Export').click();
  expect(isAskedToStay()).toBe(true);
  const link = page.getByRole('dialog').getByRole('link');
  await expect.element(link).toBeVisible();
  // A complete export is still lost with the page as long as nobody has fetched its file.
  expect(isAskedToStay()).toBe(true);

  link.element().addEventListener('click', (click) => click.preventDefault()); // or it would leave the test
  await link.click();
  // The tap has handed the file to the browser, and from here on the page may go.
  expect(isAskedToStay()).toBe(false);
  await expect
    .element(page.getByRole('status'))
    .toHaveTextContent(/until \d\d:\d\d:\d\d [AP]M at the latest/);
  await page.getByRole('dialog').getByText('Close', { exact: true }).click();
  // The end is told although the web service isn't asked for it: for files left to it, the session
  // answers itself.
  await expect.poll(() => ended.mock.calls).toHaveLength(1);
  await endOpenSessions(); // as when the page goes
  // Still open, as intended. The browser may be in the middle of the download, and ending the
  // export would take the file away.
  expect(await demo.openExports()).toBe(1);
});

/** Exports a minute, and taps on the link to the file. */
async function fetchExport(): Promise<Element> {
  // The caller has to play its habit first, as the tap on the link behaves accordingly. The dialog
  // stays open and is the caller's to close.
  const { at } = await search(1);
  publish('setVideoExportStartTime', at(10));
  publish('setVideoExportEndTime', at(11));
  publish('showVideoExportDialog');
  await button('Export').click();
  const link = page.getByRole('dialog').getByRole('link');
  await link.click();
  return link.element();
}

test('from the Home Screen of an iPhone, the file is shared once it has come, and the page stays', async () => {
  // Stands in for the share sheet and collects what it is given, so that name and content can be
  // checked.
  const shared: File[] = [];
  playHabit(openFromHomeScreen(async (files) => void shared.push(...files)));
  const link = await fetchExport();
  await button('Yes').click();
  await expect.poll(() => shared.map(({ name }) => name)).toEqual([link.getAttribute('download')]);
  const { duration } = await readVideoFile(new Uint8Array((await shared[0]?.arrayBuffer()) ?? []));
  expect(duration).toBeGreaterThan(0);
  await page.getByRole('dialog').getByText('Close', { exact: true }).click();
});

test('whoever has no share sheet there, as over plain HTTP, hears where the file can be had', async () => {
  // Without a function to share with, the page is one from the Home Screen that has no share
  // sheet.
  playHabit(openFromHomeScreen());
  await fetchExport();
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent('Open this page in Safari');
  await button('OK').click();
  // The alert doesn't use up the export: the dialog below still offers the file.
  await expect.element(page.getByRole('dialog')).toHaveTextContent('The export is ready.');
  await page.getByRole('dialog').getByText('Close', { exact: true }).click();
});

test('of several files, the browser asks until each is fetched', async () => {
  const { cameras } = await search(2);
  const [gate] = cameras;
  if (!gate) throw new Error('There is no camera.');
  publish('showVideoExportDialog');
  await expect.element(button('Export')).toBeEnabled();
  const names = ['Gate.mp4', 'Yard.mp4'];
  // No export runs here. The test tells the completion itself, with two file names, and so needs
  // no format that yields several files.
  publish('videoExportComplete', new VideoExport(gate.server, '1', cameras, 'mp4', null, null, names));
  for (const name of names) {
    // Asked before each tap. After the first of the two files the answer must still be yes, since
    // the second would be lost.
    expect(isAskedToStay()).toBe(true);
    const link = page.getByRole('link', { name });
    link.element().addEventListener('click', (click) => click.preventDefault()); // or it would leave the test
    await link.click();
  }
  expect(isAskedToStay()).toBe(false);
  await page.getByRole('dialog').getByText('Close', { exact: true }).click();
});

test('an export that gets ready while the user is asked whether to cancel it stays, and the question goes', async () => {
  const { demo, at } = await search(1);
  publish('setVideoExportStartTime', at(10));
  publish('setVideoExportEndTime', at(11));
  publish('showVideoExportDialog');
  // Held until the question is open. Otherwise the export might be ready before anybody could ask
  // to cancel it.
  await demo.hold({ path: urls.videoexport, action: 'status' });
  await button('Export').click();
  await button('Cancel').click();
  await expect.element(page.getByRole('alertdialog')).toBeVisible();
  await demo.release(urls.videoexport);
  await expect.element(page.getByRole('link')).toBeVisible();
  // The question goes without an answer, as there is no longer a running export that it could
  // cancel.
  expect(page.getByRole('alertdialog').elements()).toEqual([]);
  await page.getByRole('dialog').getByText('Close', { exact: true }).click();
});

test('an export that is closed before it has begun ends as soon as the web service names it, and is never announced', async () => {
  const { demo } = await search(2);
  // Without an answer to its start, the export has no name yet by which the web service could be
  // told to end it.
  await demo.hold({ path: urls.videoexport, action: 'start' });
  publish('showVideoExportDialog');
  await button('Export').click();
  const question = page.getByText('Are you sure you wish to cancel this video export?');
  // Both ways to close the dialog must ask first. The Escape that follows closes just the
  // question, so the export is as it was for the next round.
  for (const leave of [() => userEvent.keyboard('{Escape}'), () => button('Close').click()]) {
    await leave();
    await expect.element(question).toBeVisible();
    await userEvent.keyboard('{Escape}'); // decides nothing
    expect(question.elements()).toEqual([]);
  }
  await button('Cancel').click();
  await button('Ok').click();
  // The dialog goes at once and doesn't wait for the web service, whose answer is still held.
  expect(page.getByRole('dialog').elements()).toEqual([]);

  await demo.release(urls.videoexport);
  // Counts the requests to end an export, which carry the value `finish` in their query.
  const countEnds = async () =>
    (await demo.requests(urls.videoexport)).filter(({ query }) =>
      query.some(([, value]) => value === 'finish'),
    ).length;
  // The end was wanted before the export was known, so it can be sent only after the release.
  // Exactly one request shows that it is neither forgotten nor repeated.
  await expect.poll(countEnds).toBe(1);
  expect(await demo.openExports()).toBe(0);
  // Not even the start is told. A listener would otherwise show an export that the user has
  // cancelled.
  expect(told).toEqual([]);
});

// `action` names the request that is refused, `failsAt` how far the demo lets an export come
// before it fails, and `minutes` how long the device sleeps once the export has started.
test.each([
  { what: 'is refused', action: 'start' },
  { what: 'the web service has lost', action: 'status' },
  { what: 'fails in the middle', failsAt: 0.1 },
  { what: 'has gone while this device slept', action: 'status', minutes: 15 },
])('an export that $what tells so, and leaves nothing open', async ({ action, failsAt, minutes = 0 }) => {
  const { demo } = await search(2);
  if (action) await demo.answer({ path: urls.videoexport, action }, { body: { success: false } });
  await demo.failExports(failsAt);
  // The wanted format isn't offered for two cameras, so the dialog falls back to one that is.
  publish('showVideoExportDialog', 'mp4'); // not for two cameras
  await expect.element(page.getByRole('combobox')).toHaveValue('ps_zip');
  // Stopped only now that the dialog has loaded. From here on the waits between the questions cost
  // no real time; a refused status needs two of them in a row before the export fails.
  stopTimers();
  await button('Export').click();
  // An answer that comes after its request was given up leaves the export to the web service.
  if (minutes) await expect.poll(() => told).toEqual(['videoExportStarted']);
  vi.advanceTimersByTime(minutes * MINUTE);
  await passUntil(page.getByRole('alertdialog'));
  const alert = page.getByRole('alertdialog');
  // Also after 15 minutes of sleep the advice is to try again. The web service was never heard of
  // after the start, so the session measures 0 minutes, less than the 13 from which it blames the
  // time.
  await expect.element(alert).toHaveTextContent('The video export has failed. Please try again.');
  await button('OK').click();
  expect(page.getByRole('dialog').elements()).toEqual([]);
  await expect.poll(() => demo.openExports()).toBe(0);
});

test('whoever exports more than the web service can pack in its time is advised to choose less', async () => {
  const { demo } = await search(1);
  const question = { path: urls.videoexport, action: 'status' };
  // The export stays at 50 percent for as long as it is asked about, as one that is too large
  // would.
  await demo.answer(question, { body: { success: true, status: exporting, progress: 50, size: 1 } });
  publish('showVideoExportDialog');
  await expect.element(button('Export')).toBeEnabled();
  stopTimers();
  await button('Export').click();
  await expect.poll(() => told).toEqual(['videoExportStarted']);
  vi.advanceTimersByTime(14 * MINUTE);
  const onProgress = vi.fn();
  // Subscribed after the leap of 14 minutes, so that the progress awaited below is news from after
  // it. With that the session has last heard of the export at 14 minutes or later.
  subscribe('videoExportProgress', onProgress);
  const passTime = () => {
    vi.advanceTimersByTime(500);
    return onProgress.mock.calls.length;
  };
  await expect.poll(passTime).toBeGreaterThan(0);
  // Refused from now on. 14 minutes are more than the lifetime of 15 less a silence of 2, so the
  // session takes the loss for a matter of time and the advice differs from that of other
  // failures.
  await demo.answer(question, { body: { success: false } });
  await passUntil(page.getByRole('alertdialog'));
  await expect
    .element(page.getByRole('alertdialog'))
    .toHaveTextContent('Please choose a shorter time range.');
  await button('OK').click();
});

test('an export goes on while answers fail or a single one is a refusal, and can be had once more when its files have gone', async () => {
  const { demo, at } = await search(2);
  publish('setVideoExportStartTime', at(10));
  publish('setVideoExportEndTime', at(11));
  const question = { path: urls.videoexport, action: 'status' };
  // Errors of a server or a way to it say nothing about the export itself, and the session has to
  // go on asking.
  for (const status of [500, 404, 500]) await demo.answerOne(question, { status });
  for (const which of [question, urls.getServerList])
    for (const status of [403, 403, 403]) await demo.answerOne(which, { status }); // from a proxy
  publish('showVideoExportDialog');
  stopTimers();
  await button('Export').click();
  const link = page.getByRole('dialog').getByRole('link');
  await passUntil(link);
  // No failure came in between, whatever the answers before were.
  expect(told).toEqual(['videoExportStarted', 'videoExportComplete']);

  // The session goes on asking about a complete export. Once it is refused twice in a row, the
  // files count as gone, and the dialog offers to export again instead of closing.
  await demo.answer(question, { body: { success: false } });
  await passUntil(button('Export'));
  await expect
    .element(page.getByRole('status'))
    .toHaveTextContent('A download that was still running is incomplete');
  // Without an answer of its own, the demo replies as usual again, and the second export can
  // complete.
  await demo.answer(question);
  await button('Export').click();
  await passUntil(link);
  // Just the second one. The first was ended when it failed, though its files had gone.
  expect(await demo.openExports()).toBe(1);
  await page.getByRole('dialog').getByText('Close', { exact: true }).click();
});

test('a dialog that opens before the formats are known waits for them, and keeps the one that was wanted', async () => {
  await search(2);
  // No formats yet, as before the web service has told them. The dialog must open all the same and
  // say that it waits.
  state.exportFormats = [];
  publish('showVideoExportDialog', 'psx');
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Loading…');
  await expect.element(button('Export')).toBeDisabled();
  // The state is set before the message, and by the test itself, as the controller that otherwise
  // does so isn't made here.
  state.exportFormats = ['ps_zip', 'psx'];
  publish('videoExportFormatsRetrieved', state.exportFormats);
  // The wanted format is the second of the list, so this isn't just the first that came.
  await expect.element(page.getByRole('combobox')).toHaveValue('psx');
  await expect.element(button('Export')).toBeEnabled();

  // Empty again, but this time told. An answer without formats must not look like one that is
  // still to come.
  state.exportFormats = [];
  publish('videoExportFormatsRetrieved', []);
  await expect
    .element(page.getByRole('dialog'))
    .toHaveTextContent('The web service has no format for these inputs.');
  await button('Cancel').click();
});

test('a search that comes while the dialog is open changes nothing of what the dialog has named', async () => {
  const { demo, cameras, start, at } = await search(2);
  publish('showVideoExportDialog');
  await expect
    .element(page.getByRole('dialog'))
    .toHaveTextContent(`${cameras[0]?.name}, ${cameras[1]?.name}`);
  // The new search has one camera fewer and another span. The dialog has taken its choice when it
  // opened and must not follow.
  tellSearched(cameras.slice(1), { start: at(10), end: at(20) });
  for (const camera of cameras.slice(1)) {
    camera.name = 'Renamed';
    // A new name is a different matter: it is the same camera, so the dialog shows what it is
    // called now.
    publish('serverCamerasUpdated', camera.server, cameras);
  }
  await expect.element(page.getByRole('dialog')).toHaveTextContent(`${cameras[0]?.name}, Renamed`);
  await button('Export').click();
  await expect.poll(() => told).toEqual(['videoExportStarted', 'videoExportComplete']);
  // The first request is the one that starts the export. It has to name both cameras and the start
  // of the earlier search, neither of which the present search has.
  const [asked] = await demo.requests(urls.videoexport);
  const fields = (name: string) =>
    (asked?.query ?? []).filter(([key]) => key === name).map(([, value]) => value);
  expect(fields('camera')).toEqual(cameras.map(({ id }) => `${id}`));
  expect(fields('start').map(Date.parse)).toEqual([start]);
  await page.getByRole('dialog').getByText('Close', { exact: true }).click();
});

test('the dialog tells of which inputs nothing was recorded in the marked span, and why an export of nothing fails', async () => {
  const { demo, cameras, at } = await search(2);
  const [gate, yard] = cameras;
  const dialog = page.getByRole('dialog');
  if (!gate || !yard || !state.searched) throw new Error('There is no search.');
  const recorded = [new MetadataItem(at(0), at(50), ['motion'])];
  // The second camera has an entry without any recordings, which is how the dialog can tell that
  // there are none.
  const metadata = new Metadata([new MetadataInformation(gate, recorded), new MetadataInformation(yard)]);
  // Everything else of the search is kept, above all its span, to which the marks belong.
  tellSearched(cameras, { ...state.searched, metadata });
  publish('showVideoExportDialog');
  await expect
    .element(dialog)
    .toHaveTextContent(new RegExp(`Inputs\\s*${gate.name}\\s*No recordings\\s*${yard.name}\\s*Format`));
  await button('Cancel').click();

  publish('setVideoExportStartTime', at(51));
  publish('setVideoExportEndTime', at(52));
  publish('showVideoExportDialog');
  // Minutes 51 to 52 lie behind the last recording, which ends at 50. Now both cameras are named
  // as having none.
  await expect.element(dialog).toHaveTextContent(`No recordings${gate.name}, ${yard.name}`);
  await demo.failExports(0.1);
  await button('Export').click();
  // The reason is known here, so the user isn't told to try again, which would fail in the same
  // way.
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent('There is nothing to export.');
  await button('OK').click();
});

test('a camera that was deleted since the search is named nowhere, as it is in no file', async () => {
  const { cameras } = await search(2);
  const [gate] = cameras;
  // Taken from the list of the system only. The search still holds the camera, and the dialog has
  // to compare the two.
  getSystem(gate?.server.id ?? '')?.cameras.splice(1, 1);
  publish('showVideoExportDialog');
  await expect
    .element(page.getByRole('dialog'))
    .toHaveTextContent(new RegExp(`Inputs\\s*${gate?.name}\\s*Format`));
  // The deleted camera doesn't count for the format either: with two, this would be `ps_zip`.
  await expect.element(page.getByRole('combobox')).toHaveValue('mp4'); // for one camera
  await button('Cancel').click();
});

test('a dialog that is still to come is withdrawn once the user has gone on, and comes when it is asked for again', async () => {
  const { cameras, at } = await search(2);
  const [gate, yard] = cameras;
  if (!gate || !yard) throw new Error('There are no cameras.');
  // One way for each message that withdraws a dialog: recordings are asked for, other inputs are
  // searched, or the mode changes.
  for (const goOn of [
    () => publish('retrieveSearchMetadata', yard.server, [yard], [], at(0), at(60), false),
    () => tellSearched([yard]),
    () => publish('modeChange', mode.live),
  ]) {
    publish('showVideoExportDialog');
    // Called in the same turn as the message before, while the code of the dialog can't have
    // loaded yet.
    goOn();
    // Without this wait the check below would also pass for a dialog that is merely late.
    await vi.dynamicImportSettled();
    expect(page.getByRole('dialog').elements()).toEqual([]);
  }
  // A withdrawn dialog no longer counts as open, or this message would be ignored. It names the
  // one camera that was searched last.
  publish('showVideoExportDialog');
  await expect.element(page.getByRole('dialog')).toHaveTextContent(yard.name);
  await button('Cancel').click();
});

test('a search can be marked up to its edges, and others have the marks that lie within them', async () => {
  const { at, cameras } = await search(1);
  const marks: (Date | null)[] = [];
  subscribe('videoExportStartTimeSet', (time) => marks.push(time));
  // Minutes 5, 0 and 60 stay as they are, the edges included. -5 becomes 0 and 65 becomes 60, the
  // nearest edge of the search.
  for (const minutes of [5, 0, 60, -5, 65]) publish('setVideoExportStartTime', at(minutes));
  // The last mark, minute 60, lies within 50 to 80 and is kept. From 70 to 80 there is none, but
  // it isn't forgotten: the third search covers minute 60 again and gets it back.
  tellSearched(cameras, { start: at(50), end: at(80) });
  tellSearched(cameras, { start: at(70), end: at(80) });
  tellSearched(cameras, { start: at(50), end: at(80) });
  expect(marks).toEqual([at(5), at(0), at(60), at(0), at(60), at(60), null, at(60)]);
});

test('an export ends with the log-out of its system, whose inputs are gone by then', async () => {
  const { demo, cameras } = await search(2);
  // Started without a dialog and without a choice, so the run reads the choice from the present
  // search.
  publish('startVideoExport', 'mp4');
  await expect.poll(() => demo.openExports()).toBe(1);
  // By the time of the log-out the search is empty. The run must find the system through its
  // session, as the state no longer leads to it.
  tellSearched([]);
  publish('logoutServer', cameras[0]?.server.id ?? '');
  await expect.poll(() => demo.openExports()).toBe(0);
});
