/*
 * Runs the search page in a browser against the app's real stores and actions, on a clock that
 * moves only when a test moves it. A test puts a made-up search into the stores with open, lets
 * time pass or taps buttons, and then reads time, speed, messages or page from the stores.
 * Recordings and expected times are seconds after one fixed start. Many tests unmount the page and
 * render it again, since a search has to outlive its page.
 */
import { PLAYBACK_ENGINES, RendererContextWrapper } from '@brinmoor/renderer';
import { StrictMode } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { allow, connectRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import { createSearchResult, showSearch } from '../../../../../test/browser/showSearch';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import SearchActions, { type SearchRequest } from '../../actions/SearchActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import { PageTypes } from '../../libs/PageTypes';
import { ArchiveMetadata } from '../../libs/search/ArchiveMetadata';
import { inquire } from '../../libs/search/Coverage';
import { Metadata } from '../../libs/search/Metadata';
import { ModalContainer } from '../../modals/ModalContainer';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import ServiceStore from '../../stores/ServiceStore';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import { Camera, recorderCameraOf } from '../../types/Camera';
import { Permission } from '../../types/Permission';
import { isCamera } from '../../types/SearchItem';
import { goToTime, playEvent } from '../../utils/search/goToTime';
import { SearchPage } from './SearchPage';

/**
 * Months count from zero here, so this is noon UTC on 7 March 2026.
 */
const START = Date.UTC(2026, 2, 7, 12);
const at = (seconds: number) => new Date(START + seconds * 1000);

// The permission and the current page must be in place before anything is rendered: on mounting,
// the page sends away whoever may not search, and its cleanup compares the current page with the
// search page.
beforeEach(() => {
  ApplicationActions.resetAllData();
  allow(Permission.search.base);
  ApplicationActions.changePage(PageTypes.search);
  stopClock();
});

/** Such as "5-10 20-25" in seconds. */
const readSpans = (text: string) =>
  [...text.matchAll(/(\d+)-(\d+)/g)].map(([, start, end]) => ({
    start: at(Number(start)),
    end: at(Number(end)),
  }));

/**
 * Shows the page for the first hour of what a camera has recorded.
 *
 * @param cold what a cloud archive has of it in cold storage
 */
function open(recorded: string, request: Partial<SearchRequest> = {}, cold = '') {
  // Builds one recorder with one camera named Gate, whose name is also that of the panel's button.
  // The same spans notation serves for the recorder's metadata and for the cloud clips.
  const server = new KZWEB2.Server(addService('https://gate.example'), 'Gate', '1');
  server.macAddress = '00-16-3E-20-00-11';
  const camera = new KZWEB2.Camera(server, 1, 0, 'Gate');
  const stretches = readSpans(recorded).map(({ start, end }) => new KZWEB2.MetadataItem(start, end, 0x80));
  const metadata = new KZWEB2.Metadata([new KZWEB2.MetadataInformation(camera, stretches)]);
  const search = new KZWEB2.Search('0x5', [camera]);
  const copy = ArchiveCamera.fromCamera(camera, { id: 1 }) as ArchiveCamera;
  const clips = readSpans(cold).map((span) => ({ ...span, type: 'none', clipId: cold, blobTier: 3 }));
  // The archive's metadata is filed under the id of the camera's cloud copy, not of the camera
  // itself. The copy becomes a child of the camera only if the test names cold clips.
  const archived = { [copy.id]: new ArchiveMetadata('https://cloud.example', '1', clips) };
  showSearch(
    {
      items: [new Camera(camera, cold ? [new Camera(copy)] : [])],
      start: at(0),
      end: at(3600),
      ...request,
    },
    {
      nvr: { search, metadata },
      cloudArchive: {
        success: true,
        unanswered: [],
        refused: [],
        metadata: archived,
        target: null,
        macToIdMap: null,
      },
    },
  );
  return render(content);
}

/**
 * StrictMode runs effects, their cleanup and the effects again on mounting in development, so the
 * tests also notice an effect that cannot bear being repeated. The element is shared, so that a
 * test can unmount the page and render the same one over the same stores.
 */
const content = (
  <StrictMode>
    <RendererContextWrapper playbackEngines={[...PLAYBACK_ENGINES]} onSelectSource={([first]) => first}>
      <div style={{ height: '100dvh' }}>
        <SearchPage />
      </div>
    </RendererContextWrapper>
    <ModalContainer />
  </StrictMode>
);

/**
 * Resolving in a further microtask lets those that were queued before it finish first.
 */
const nextTurn = () => new Promise<void>((resolve) => runLater(() => queueMicrotask(resolve)));

/** Lets some seconds pass, and the players tell their time. */
async function pass(seconds: number): Promise<void> {
  // Time moves in quarters of a second, with a turn after each, so that what the players report
  // can take effect before the clock goes on. Three seconds are twelve steps, and half a second is
  // two.
  for (let quarters = 0; quarters < 4 * seconds; quarters++) {
    passTime(250);
    await nextTurn();
  }
}

/** Where playback stands, in seconds, and at which speed. */
const getPlayback = () => [
  Math.round(((SearchStore.getTime()?.getTime() ?? Number.NaN) - START) / 1000),
  PanelStore.getPlaybackSpeed('search'),
];

/**
 * The name has to match in full, since part of a name could also fit another button.
 */
const tap = async (name: string) => {
  await page.getByRole('button', { name, exact: true }).click();
  await nextTurn();
};

// Second 8 plus four seconds gives 22: two seconds are left until 10, the gap costs no time, and
// two more are played from 20. The five seconds without a page do not count. The last picture of a
// recording that ends at 25 is at 24.
test('a search plays by itself, passes over gaps, goes on after a look at another page, and stops at the last picture', async () => {
  const { unmount } = open('5-10 20-25');
  expect(getPlayback()).toEqual([5, 1]);
  await pass(3);
  expect(getPlayback()).toEqual([8, 1]);
  unmount();
  await pass(5);
  const { redraw } = render(content);
  await nextTurn();
  expect(getPlayback()).toEqual([8, 1]);
  await pass(4);
  expect(getPlayback()).toEqual([22, 1]);
  redraw(content);
  await pass(6);
  expect(getPlayback()).toEqual([24, 0]);
});

// "Previous recording" leads from 35 to 10, the start of the recording before the current one, and
// not to 30. In the rows that begin at speed 1 there is no further recording in that direction, so
// the tap only stops playback where it is.
test.each([
  { from: 35, button: 'Previous recording', to: [10, 1] },
  { from: 15, speed: 1, button: 'Previous recording', to: [15, 0] },
  { from: 15, button: 'Next recording', to: [30, 1] },
  { from: 35, speed: 1, button: 'Next recording', to: [35, 0] },
  { from: 35, button: 'Back ten seconds', taps: 2, to: [15, 1] },
  { from: 12, button: 'Forward ten seconds', taps: 2, to: [32, 1] },
  { from: 35, button: 'Play', to: [35, 1] },
  { from: 25, button: 'Play', to: [30, 1] },
  { from: 35, button: 'Play', taps: 2, to: [35, 0] },
])(
  'from second $from, "$button" leads to second and speed $to',
  async ({ from, speed = 0, button, taps = 1, to }) => {
    open('10-20 30-40');
    goToTime(at(from), speed);
    await nextTurn();
    await tap(button);
    // The button is called "Pause" once playback runs, so a second tap on "Play" has to look for
    // that name.
    if (taps > 1) await tap(button === 'Play' ? 'Pause' : button);
    expect(getPlayback()).toEqual(to);
  },
);

// The search covers seconds 0 to 3600, so both times lie outside it. The next search reaches four
// hours to either side: from -600 that is -15000 to 13800.
test.each([
  { where: 'before', from: -600 },
  { where: 'after', from: 4000 },
])(
  '"Play" $where all that was searched searches from there, for the same panel in focus',
  async ({ from }) => {
    const { unmount } = open('10-20');
    await tap('Gate');
    goToTime(at(from), 0);
    await nextTurn();
    await expect.element(page.getByText('Time not searched')).toBeVisible();
    await tap('Play');
    expect(SearchStore.getState().successor).toMatchObject({
      time: at(from),
      displayStart: at(from - 4 * 3600),
      displayEnd: at(from + 4 * 3600),
    });
    await expect.element(page.getByText('Fetching search results')).toBeVisible();
    expect(PanelStore.getFocusCamera('search')).toMatchObject({ slot: 0, camera: { name: 'Gate' } });

    unmount(); // for a look at the list
    render(content);
    await nextTurn();
    // The next search is still under way, so leaving and reopening the page must not drop it.
    expect(SearchStore.hasSuccessor()).toBe(true);
  },
);

// Playback is paused in each row, and nothing is left to play in the direction of the tap.
// Recording buttons and "Play" then go on from the edge of what was searched, 0 or 3600, while the
// ten-second buttons go on from the time they reach: 3595 becomes 3605, and 5 becomes -5.
test.each([
  { where: 'at the last picture', from: 19, button: 'Play', to: 3600 },
  { where: 'after the last recording', from: 45, button: 'Play', to: 3600 },
  { where: 'at the last picture', from: 19, button: 'Next recording', to: 3600 },
  { where: 'at the end', from: 3595, button: 'Forward ten seconds', to: 3605 },
  { where: 'in the only recording', from: 15, button: 'Previous recording', to: 0 },
  { where: 'in the only recording', from: 15, button: 'Next recording', to: 3600 },
  { where: 'at the start', from: 5, button: 'Back ten seconds', to: -5 },
  { where: 'before the first recording', from: 5, button: 'Previous recording', to: 0 },
])(
  '"$button" $where of what was searched goes on with a search from second $to',
  async ({ from, button, to }) => {
    open('10-20');
    goToTime(at(from), 0);
    await nextTurn();
    await tap(button);
    const { successor } = SearchStore.getState();
    expect(successor).toMatchObject({ time: at(to), displayEnd: at(to + 4 * 3600) });
  },
);

test('whoever taps "Next recording" again at the end waits for the search that the first tap has begun', async () => {
  open('10-20');
  goToTime(at(15), 0);
  await nextTurn();
  await tap('Next recording');
  const { successor } = SearchStore.getState();
  await tap('Next recording');
  expect(SearchStore.hasSuccessor()).toBe(true);
  // The same object is expected, not an equal one: a second tap that began another search would
  // replace it.
  expect(SearchStore.getState().successor).toBe(successor);
});

// The clock says second 10 while recordings reach 100. A step from 50 to 60 is allowed although 60
// is still to come by that clock. A step from 95 would pass the end of the search, and instead of
// a new search it leads to the last picture and stops.
test('what was recorded by a clock that is ahead can be passed through, and no tap leads beyond it', async () => {
  const clock = vi.spyOn(Date, 'now').mockReturnValue(at(10).getTime());
  onTestFinished(() => clock.mockRestore());
  open('5-100', { end: at(100) });
  goToTime(at(50), 0);
  await nextTurn();
  await tap('Forward ten seconds');
  expect(getPlayback()[0]).toBe(60);
  goToTime(at(95), 0);
  await nextTurn();
  await tap('Forward ten seconds');
  expect(getPlayback()).toEqual([99, 0]); // the last picture
});

// The quarter second is passed without a turn after it, so a report of the old time is still on
// its way when the seek happens. Collecting starts after the seek, and every change of the store
// is noted, so even a brief return to the old time would show.
test('no time from before a seek shows up after it', async () => {
  open('5-100');
  await pass(1);
  passTime(250); // the players tell their time, and nobody has heard of it yet
  goToTime(at(50), 0);
  const seen = new Set([getPlayback()[0]]);
  onTestFinished(SearchStore.listen(() => seen.add(getPlayback()[0])));
  await pass(1);
  expect([...seen]).toEqual([50]);
});

// Ten seconds back from 35 is 25, inside the gap from 20 to 30. Half a second later the time must
// not have jumped yet, and after another second it must be at 30 or beyond.
test('the time that a button has moved into a gap rests there for a moment, and goes on with the next recording', async () => {
  open('10-20 30-40');
  goToTime(at(35), 0);
  await tap('Back ten seconds');
  await pass(0.5);
  expect(getPlayback()[0]).toBeLessThan(27);
  await pass(1);
  expect(getPlayback()[0]).toBeGreaterThanOrEqual(30);
});

/** Lets a search that finds nothing more go as far as it goes, and counts the spans that it was widened by. */
async function watchExtensions() {
  let count = 0;
  onTestFinished(
    appFlux.listenTo(SearchActions.getSearch, (request) => {
      // Only requests that widen a search are counted and answered here; other requests are left
      // to the test.
      if (!request.isContinousSearch) return;
      count += 1;
      // The empty answer is deferred so that it does not arrive while the request itself is still
      // being dispatched. Each such answer lets the search be widened again until it gives up.
      SearchActions.searchRetrieved.defer(createSearchResult(request));
    }),
  );
  return () => count;
}

// The count is compared before and after the page is shown again: neither a further widening nor a
// second message may come from mounting it anew.
test('a search without recordings is widened, then says how far it has looked, and is not widened again', async () => {
  const countExtensions = await watchExtensions();
  const { unmount } = open('');
  await expect.poll(getMessages).toHaveLength(1);
  expect(getMessages()[0]).toMatch(/^No recordings were found between .*2026 .* and .*2026/);
  const count = countExtensions();
  expect(count).toBeGreaterThan(9);
  unmount();
  render(content);
  await pass(1);
  expect([countExtensions(), getMessages().length]).toEqual([count, 1]);
});

test('a clip in cold storage locks no buttons where something else can be played', async () => {
  open('10-20', {}, '30-40');
  goToTime(at(15), 0);
  await tap('Play');
  expect(getPlayback()).toEqual([15, 1]);
});

// The clip at 30 cannot be played, so time stays there at speed 0 and "Play" is disabled. The
// buttons that lead elsewhere still work: "Previous recording" starts the one at 10.
test('who goes to a clip in cold storage stays there, and reads why there is no picture', async () => {
  open('10-20', {}, '30-40');
  playEvent({ start: at(30) });
  await pass(1);
  expect(getPlayback()).toEqual([30, 0]);
  await expect.element(page.getByText(/stored in cold storage/)).toBeVisible();
  await expect
    .element(page.getByRole('button', { name: 'Play', exact: true }))
    .toHaveAttribute('aria-disabled', 'true');
  await tap('Previous recording');
  expect(getPlayback()).toEqual([10, 1]);
});

// The three numbers are the time, the speed and the count of widenings. A cold clip counts as
// something found, so the search is not widened and no message says that nothing was found.
test('a search that finds only clips in cold storage stands at the first, and says nothing else', async () => {
  const countExtensions = await watchExtensions();
  open('', {}, '30-40');
  await pass(1);
  expect([...getPlayback(), countExtensions()]).toEqual([30, 0, 0]);
  expect(getMessages()).toEqual([expect.stringContaining('cold storage')]);
});

// The cloud's time is counted from the request, not from the recorder's answer: both rows add up
// to nine seconds, during which playback stands at 0. Two seconds later it is at 21, so it began
// at 20, the first recording, about ten seconds after the request.
test.each([
  { answered: 0, rest: 9 },
  { answered: 8, rest: 1 },
])(
  'where a search has an answer after $answered s, a silent cloud has $rest more to tell of the time itself',
  async (row) => {
    open('20-60', {}, '100-110');
    const request = { items: SearchStore.getItems(), start: at(0), end: at(3600) };
    const metadata =
      SearchStore.getMetadata()?.sources.find((data) => data instanceof KZWEB2.Metadata) ?? null;
    const nvr = { search: SearchStore.getSearch(), metadata };
    const copies = request.items.filter(isCamera).flatMap(({ children }) => children);
    // Both inquiries belong to the model, but only the recorder's metadata is passed in. The null
    // in the cloud's place leaves its inquiry open.
    const inquiries = [inquire('recorder', request), inquire('cloud', request, copies)];
    const model = Metadata.fromSourceData(
      request.start,
      request.end,
      request.items,
      metadata,
      null,
      inquiries,
    );
    SearchActions.getSearch(request);
    await pass(row.answered);
    SearchActions.searchRetrieved({ ...createSearchResult(request, { nvr }), model });
    await pass(row.rest);
    expect(getPlayback()).toEqual([0, 0]);
    await expect.element(page.getByText('The cloud archive does not answer.')).toBeVisible();
    await pass(2);
    expect(getPlayback()).toEqual([21, 1]);
  },
);

// The wish to play has to survive both the wait and a remount: time stays at 5 for three seconds
// and reaches 7 two seconds after the log-in is done.
test('while the recorder waits for a new log-in nothing starts, and then the search plays after all', async () => {
  const setRefreshing = (isRefreshing: boolean) => {
    for (const service of ServiceStore.getServices()) ServiceActions.setRefreshing(service, isRefreshing);
  };
  const { unmount } = open('5-10');
  setRefreshing(true);
  await pass(2);
  unmount(); // for a look at the list
  render(content);
  await pass(1);
  expect(getPlayback()).toEqual([5, 0]);
  setRefreshing(false);
  await pass(2);
  expect(getPlayback()).toEqual([7, 1]);
});

/**
 * Tests further up use this too, which works because their bodies run only after the whole module
 * has been evaluated.
 */
const getMessages = () => ApplicationStore.getState().snackbars.map(({ message }) => message);

// Two warnings come in a row without a turn between them, so the second must not push out the
// first. The third is raised while no page is there and appears once after mounting, although
// StrictMode runs the effect twice.
test('the user hears of each warning once, also of one that came before the page', async () => {
  const failed = 'The recording cannot be played from the chosen time.';
  const nothingFound = expect.stringMatching(/^No recordings were found between /);
  const { unmount } = open('5-10');
  SearchActions.seekLegacySearchError();
  SearchActions.searchTimedOut();
  await expect.poll(getMessages).toEqual([failed, nothingFound]);
  unmount();
  SearchActions.seekLegacySearchError();
  render(content);
  await expect.poll(getMessages).toEqual([failed, nothingFound, failed]);
});

test('a search that has failed says why, also after an event has taken its page, and leads to the next one', async () => {
  const { unmount } = open('5-10');
  SearchActions.getSearch({ items: SearchStore.getItems(), start: at(0), end: at(3600) });
  SearchActions.searchFailed('No permission to search.');
  // The page changes before the unmount because the cleanup reads the current page. It keeps the
  // error of a search that has failed for good, so the dialog is there again on return.
  ApplicationActions.changePage(PageTypes.analyticRuleEvent);
  unmount();
  ApplicationActions.changePage(PageTypes.search);
  render(content);
  await expect.element(page.getByRole('dialog')).toHaveTextContent('No permission to search.');
  await page.getByRole('button', { name: 'OK' }).click();
  const { currentPage, pageHistory } = ApplicationStore.getState();
  expect([SearchStore.getItems(), currentPage]).toEqual([[], PageTypes.searchSelection]);
  expect(pageHistory).not.toContain(PageTypes.search);
});

// Here an older search remains when its successor fails, so "OK" only clears the message. The time
// stays at -600, as asked for, and the focus stays on the panel.
test('the search that is there stays when the next one fails, and at the time that was asked for', async () => {
  const { unmount } = open('5-10');
  await tap('Gate');
  goToTime(at(-600), 0);
  await nextTurn();
  await tap('Play');
  SearchActions.searchFailed('A timeout.');
  await page.getByRole('button', { name: 'OK' }).click();
  expect(getPlayback()).toEqual([-600, 0]);
  await expect.element(page.getByText('Time not searched')).toBeVisible();
  await tap('Next recording');
  expect(getPlayback()).toEqual([5, 1]);
  expect(PanelStore.getFocusCamera('search')).toMatchObject({ slot: 0 });

  // This time nobody dismisses the message. Leaving for another page clears it, since the search
  // itself is not over.
  SearchActions.searchFailed('A timeout.');
  ApplicationActions.changePage(PageTypes.listSearch);
  unmount();
  expect(SearchStore.getErrorMessage()).toBe(null);
});

// Playback is asked for from 1800, after both recordings, and widening finds nothing later. The
// time rests there, and "Previous recording" starts at 30, which gives 32 after two seconds.
test('what was found before can be played after a search that has found nothing more', async () => {
  await watchExtensions();
  open('10-20 30-40', { playFrom: at(1800), reach: 'later' });
  await expect.poll(getMessages).toHaveLength(1);
  expect(getPlayback()).toEqual([1800, 0]);
  await tap('Previous recording');
  await pass(2);
  expect(getPlayback()).toEqual([32, 1]);
});

// Switching off the recorder ends the search in the store, and the page reacts to that by itself.
// The exact list of messages shows that the notice comes only once.
test('a search whose recorder another window has switched off leads to the next one, and says why', async () => {
  open('5-10');
  const [item] = SearchStore.getItems();
  const server = item instanceof Camera && recorderCameraOf(item)?.server;
  if (server) ServerActions.disableServer(server);
  await expect.poll(() => ApplicationStore.getState().currentPage).toBe(PageTypes.searchSelection);
  expect(getMessages()).toEqual(['The search has ended: its server is no longer in use.']);
});

// 299 of 400 is 74.75 percent, which must read 74. With no frames at all the text must say 0 and
// not NaN.
test.each([
  { status: KZWEB2.SearchStatusType.errorSpace, frames: 299, of: 400, text: /free space.*first 74%/ },
  { status: KZWEB2.SearchStatusType.errorUnknown, frames: 0, of: 0, text: /error has occurred.*first 0%/ },
])('a search that stops at $frames of $of frames says so once', async ({ status, frames, of, text }) => {
  open('5-10');
  const search = SearchStore.getSearch();
  if (!search) throw new Error('There is no search.');
  const response = new KZWEB2.ResponseStatus(true);
  SearchActions.getStatusSuccess({ search, response, status: new KZWEB2.SearchStatus(status, frames, of) });
  await expect.element(page.getByRole('dialog')).toHaveTextContent(text);
  expect(getPlayback()[1]).toBe(0);
  await page.getByRole('button', { name: 'OK' }).click();
  expect(page.getByRole('dialog').query()).toBe(null);
});

test.each([
  { screen: 'an upright phone', width: 390, height: 844, isCovered: false },
  { screen: 'a turned phone', width: 844, height: 390, isCovered: true },
  { screen: 'a tablet', width: 1024, height: 768, isCovered: false },
  { screen: 'a desktop window', width: 1440, height: 900, isCovered: false },
])('on $screen, the buttons lie over the panels: $isCovered', async ({ width, height, isCovered }) => {
  await page.viewport(width, height);
  open('5-10');
  const isPanelCovered = () => {
    const [panel, button] = ['Gate', 'Pause'].map((name) =>
      page.getByRole('button', { name }).element().getBoundingClientRect(),
    );
    // Coordinates grow downwards, so the panel is covered if its lower edge lies below the upper
    // edge of the button.
    return panel && button && panel.bottom > button.top;
  };
  await expect.poll(isPanelCovered).toBe(isCovered);
});

test('in landscape, the buttons lie over a camera that has the whole page, and its pad lies above them', async () => {
  await page.viewport(844, 560);
  open('5-10');
  // The type is written straight into the source that the store holds, before the panel is opened,
  // so that the camera offers a pad.
  const source = PanelStore.getCameraForSlot('search', 0)?.camera.source ?? {};
  Object.assign(source, { ptzType: KZWEB2.ptzTypes.digital });
  await page.getByRole('button', { name: /^Gate/ }).click();
  PanelActions.setDisplay({ id: 'search', display: { osd: true, ptz: true } });
  await page.getByRole('button', { name: 'Down', exact: true }).click();
  await tap('Pause');
  // No time has been passed, so playback is still at 5, and speed 0 shows that the tap on "Pause"
  // took effect.
  expect(getPlayback()).toEqual([5, 0]);
});

// Everyone here may watch live, so that is where someone without the right to search ends up. A
// recorder that does not answer is no reason to be sent away. The check runs as the page mounts,
// hence no waiting.
test.each([
  { what: 'may not search', flag: Permission.live.base, opened: PageTypes.live },
  { what: 'may search a recorder that is silent', flag: Permission.search.base, opened: PageTypes.search },
])('whoever $what sees the page $opened', ({ flag, opened }) => {
  const { server, camera } = connectRecorder(flag);
  allow(Permission.live.base);
  ServerActions.performKeepAliveError(server);
  showSearch({ items: [camera(1)], start: at(0), end: at(3600) });
  render(content);
  expect(ApplicationStore.getState().currentPage).toBe(opened);
});
