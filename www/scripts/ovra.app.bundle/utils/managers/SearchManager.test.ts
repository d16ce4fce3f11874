/*
 * Drives the search manager through actions against a demo web service, and reads the outcome from
 * the stores and from what the demo has counted. A test sets up a site, makes the demo hold,
 * delay, refuse or fail certain requests, and starts a search that opens one session for pictures
 * and one for metadata. What is checked is mostly which search is shown, what the user is told,
 * and that sessions no longer needed are closed. Clocks are faked where pauses between attempts
 * would take too long, and the timers, listeners and managers are given back when a test finishes.
 */
import { hurry } from '@brinmoor/chain';
import { PlaybackState } from '@brinmoor/renderer';
import { expect, onTestFinished, test, vi } from 'vitest';
import { ARCHIVE_ACCOUNT, ARCHIVE_PATH } from '../../../../../demo/archive/account';
import { cameraIds } from '../../../../../demo/site/depot/cameras';
import type { DemoOptions } from '../../../../../demo/steering';
import { addService } from '../../../../../test/browser/addService';
import { answerOf, resultsOf } from '../../../../../test/browser/answerOf';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { nextAction } from '../../../../../test/browser/nextAction';
import { operator } from '../../../../../test/browser/operator';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ArchiveActions from '../../actions/ArchiveActions';
import PanelActions from '../../actions/PanelActions';
import SearchActions, { type SearchRequest } from '../../actions/SearchActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { PageTypes } from '../../libs/PageTypes';
import { RequestStatusTypes } from '../../libs/RequestStatusTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import SearchStore from '../../stores/SearchStore';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import { type ArchiveTarget, ArchiveTargetType } from '../../types/ArchiveTarget';
import { Camera } from '../../types/Camera';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getCameraKey, getServerKey } from '../../types/StoreUtils';
import { lookForService } from '../lookForService';
import { beginDrag, dragToTime, endDrag, goToTime } from '../search/goToTime';
import { playFrom, playOn } from '../search/playFrom';
import { DigitalPtzManager } from './DigitalPtzManager';
import { SearchManager } from './SearchManager';

const { urls } = KZWEB2;

/** A time in the last hour but one, which was recorded. */
const START = new Date().setUTCHours(new Date().getUTCHours() - 2, 0, 0, 0);
/**
 * Counts from START, and may be negative. If it is 14:20 now, START is 12:00, minute(10) is 12:10
 * and minute(-300) is 07:00.
 */
const minute = (count: number) => new Date(START + count * 60_000);

/** A recorder that is logged in to, with its camera 1 and the copy of that in the cloud, and what searches them. */
async function startSite(options: DemoOptions = {}) {
  // The options are spread last, so that a test which names its own recorders replaces the default
  // one instead of adding to it.
  const demo = await startDemo({ recorders: ['fieldStation'], ...options });
  const service = addService(demo.url);
  service.ignoreXss = true;
  await lookForService(service);
  const { username, password } = operator;
  // The steps build on each other: the kind of log-in is asked for before the log-in itself, and
  // the recorders are listed once the service has accepted the operator.
  await answerOf((callback) => service.auth.getType(callback));
  await answerOf((callback) => service.auth.authenticate(callback, username, password));
  await answerOf((callback) => service.getResourceKey(callback));
  const [[server]] = await resultsOf<[KZWEB2.Server[]]>((callback) => service.getServers(callback));
  if (!server) throw new Error('There is no recorder.');
  ServiceActions.fetchServersSuccess(service, [server]);
  // The success is announced even where the recorder requires no log-in and none is sent from
  // here. Tests call this again to play a new log-in, which the manager learns of through the
  // action alone.
  const logIn = async () => {
    if (server.loginRequired) await resultsOf((callback) => server.login(callback, username, password));
    ServerActions.performLoginSuccess(server, ServerLoginTypes.explicit);
  };
  await logIn();

  const [[source]] = await resultsOf<[KZWEB2.Camera[], KZWEB2.Server]>((done) => server.getCameras(done));
  const copy = source && ArchiveCamera.fromCamera(source, { id: 1 });
  if (!copy) throw new Error('The recorder has no camera.');
  // Each call wraps the source and its cloud copy anew, so that two searches don't share a camera
  // object.
  const camera = () => new Camera(source, [new Camera(copy)]);
  const target: ArchiveTarget = {
    id: 1,
    serverKey: getServerKey(server),
    type: ArchiveTargetType.cloud,
    enabled: true,
    config: {
      search: {
        enabled: true,
        address: `${demo.url}${ARCHIVE_PATH}`,
        username: ARCHIVE_ACCOUNT.email,
        password: ARCHIVE_ACCOUNT.password,
      },
    },
  };

  // The manager starts after the first log-in has been announced, and therefore hears only of
  // those that a test makes itself.
  const manager = new SearchManager();
  onTestFinished(() => manager.cleanup());
  // Sends the request and returns at once, for tests that step in while it is under way. Without
  // arguments it covers minutes 0 to 10, and what is passed replaces these values one by one.
  const ask = (request: Partial<SearchRequest> = {}) =>
    SearchActions.getSearch({ items: [camera()], start: minute(0), end: minute(10), ...request });
  const search = async (request?: Partial<SearchRequest>) => {
    // The listener is in place before the request goes out, so that an early answer isn't missed.
    // A failure ends the wait as well as a result does, so a test that needs a result must check
    // for it.
    const answered = nextAction(SearchActions.searchRetrieved, SearchActions.searchFailed);
    ask(request);
    await answered;
  };
  // Gives the open sessions as a pair, pictures first: [1, 1] is one complete search, and [0, 1]
  // one whose pictures are still awaited.
  const countOpen = async () => {
    const open = await demo.openSearches();
    return [open.search, open.metadata];
  };
  /** The sessions that the web service was told to end. */
  const getLogOuts = async () =>
    (await demo.requests(urls.logout)).map(({ query }) => new URLSearchParams(query).get('s'));
  const countRequests = async (path: string) => (await demo.requests(path)).length;
  return { demo, service, server, logIn, copy, target, ask, search, countOpen, countRequests, getLogOuts };
}
type Site = Awaited<ReturnType<typeof startSite>>;

/** What the stores hear of searches from now on. */
function watchOutcomes() {
  const outcomes: string[] = [];
  const { searchRetrieved, searchFailed, searchReopened } = SearchActions;
  // Just the id is passed to the listener, since the three actions carry different payloads and
  // only their order and number matter. The function that listenTo returns ends the listening when
  // the test finishes.
  for (const { id } of [searchRetrieved, searchFailed, searchReopened])
    onTestFinished(appFlux.listenTo({ id }, () => void outcomes.push(id)));
  return outcomes;
}

const getWarnings = () => SearchStore.getState().warnings;

test.each<{ end: string; by: (site: Site) => unknown }>([
  { end: 'clearing it', by: () => SearchActions.clearSearch() },
  { end: 'switching its recorder off', by: ({ server }) => ServerActions.disableServer(server) },
  { end: 'deleting its web service', by: ({ service }) => ServiceActions.deleteService(service) },
  { end: 'a reset', by: () => ApplicationActions.resetAllData() },
  { end: 'a pause', by: () => ApplicationActions.setRunState(true) },
  { end: 'another page', by: () => ApplicationActions.changePage(PageTypes.live) },
])('$end ends a search with all its sessions, each once', async ({ by }) => {
  const site = await startSite();
  ApplicationActions.changePage(PageTypes.search);
  await site.search();
  await site.search(); // the former ends with the new one
  // Two searches have opened two pairs of sessions by now. Waiting for a single pair makes sure
  // that the former search is closed before the end under test begins.
  await expect.poll(site.countOpen).toEqual([1, 1]);
  by(site);
  await expect.poll(site.countOpen).toEqual([0, 0]);
  await expect.poll(SearchStore.isActive).toBe(false);
  const ended = await site.getLogOuts();
  // A set drops duplicates, so a session that was logged out twice would leave the set smaller
  // than the list.
  expect(new Set(ended).size).toBe(ended.length);
});

test.each<{ late: string; spoil?: (site: Site) => unknown }>([
  { late: 'result' },
  { late: 'failure', spoil: ({ demo, server }) => demo.takeRights(server.id, 'search') },
])(
  'nobody hears of the late $late of a search that has ended, and nothing is tried again',
  async ({ spoil }) => {
    const site = await startSite();
    const { demo, ask, countOpen, countRequests } = site;
    const outcomes = watchOutcomes();
    // Just the session for pictures is held up, while the one for metadata opens. That gives the
    // [0, 1] below, a search that is ended when half of it is there.
    await demo.hold(urls.search);
    ask();
    await expect.poll(countOpen).toEqual([0, 1]);
    SearchActions.clearSearch();
    await expect.poll(countOpen).toEqual([0, 0]);
    await spoil?.(site);
    await demo.release(urls.search);
    // The held request must have been answered before anything is checked, or the test would pass
    // without a late answer ever arriving.
    await expect.poll(async () => (await demo.requests(urls.search))[0]?.endedAt).toBeGreaterThan(0);
    await expect.poll(countOpen).toEqual([0, 0]);
    // A late result brings a session that has to be closed along with the one for metadata, which
    // makes 2 log-outs. A late failure brings none, which leaves 1.
    await expect.poll(() => site.getLogOuts()).toHaveLength(spoil ? 1 : 2);
    expect([outcomes, await countRequests(urls.search)]).toEqual([[], 1]);
  },
);

test('an older search never shows through a newer one', async () => {
  const { demo, ask, countOpen, countRequests } = await startSite();
  const outcomes = watchOutcomes();
  await demo.hold(urls.search);
  // Three requests overlap: minutes 0 to 5, then 5 to 10 as a new search, then 10 to 15 as a
  // widening of that one. The first is outdated when its answer comes, so two outcomes are heard
  // for three requests, and the spans left are 5 to 10 and 10 to 15.
  ask({ end: minute(5) });
  await expect.poll(() => countRequests(urls.search)).toBe(1);
  ask({ start: minute(5) });
  ask({ start: minute(10), end: minute(15), isContinousSearch: true });
  await expect.poll(() => countRequests(urls.search)).toBe(3);
  await demo.releaseOne(urls.search);
  await demo.release(urls.search);
  await expect.poll(() => outcomes).toHaveLength(2);
  expect(SearchStore.getSearchIds().map(({ start, end }) => [start, end])).toEqual([
    [minute(5), minute(10)],
    [minute(10), minute(15)],
  ]);
  // Both spans that remain keep their pair of sessions, while the pair of the outdated search is
  // closed.
  await expect.poll(countOpen).toEqual([2, 2]);
});

test('what widens a search joins it, also where it is found first', async () => {
  const { demo, ask, countRequests } = await startSite();
  // One request is caught and later ones pass, so the span from 10 to 15 is found while that from
  // 0 to 10 still waits.
  await demo.seizeOne(urls.search);
  ask();
  await expect.poll(() => countRequests(urls.search)).toBe(1);
  ask({ start: minute(10), end: minute(15), isContinousSearch: true });
  // Both answers for the wider span must be in before the first search is let go, otherwise the
  // order under test might not come about. The spans are expected in order of time, not in the
  // order in which they were found.
  await expect.poll(async () => (await demo.requests(urls.metadata))[1]?.endedAt).toBeGreaterThan(0);
  await expect.poll(async () => (await demo.requests(urls.search))[1]?.endedAt).toBeGreaterThan(0);
  await demo.release(urls.search);
  await expect.poll(() => SearchStore.getSearchIds().map(({ end }) => end)).toEqual([minute(10), minute(15)]);
});

test('a search fails after four attempts, says why, and leaves nothing open', async () => {
  const { demo, ask, countOpen, countRequests } = await startSite();
  await demo.answer(urls.metadata, { status: 500 });
  // Just the timeouts are faked, so that the pauses between attempts pass by hand, one second with
  // each look at the message, while requests to the demo run in real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  ask();
  const getMessage = () => {
    vi.advanceTimersByTime(1000);
    return SearchStore.getErrorMessage();
  };
  await expect.poll(getMessage).toBe('The search has failed: An error occurred.\n\nTry again in a moment.');
  expect(SearchStore.getSearchRequestState()).toBe(RequestStatusTypes.failed);
  await expect.poll(countOpen).toEqual([0, 0]);
  // It is the metadata that fails, yet the requests for pictures are counted: an attempt asks for
  // both again, so four attempts make four of them. The sessions for pictures that did open must
  // be closed, too, which is what the pair of zeros above shows.
  expect(await countRequests(urls.search)).toBe(4);
});

test('a web service that stays silent is not asked again and again', async () => {
  const { demo, ask, countRequests } = await startSite();
  await demo.answer(urls.search, { fault: 'silence' });
  stopClock();
  const failed = nextAction(SearchActions.searchFailed);
  ask();
  // The request must have reached the demo before the clock moves. Time that passes earlier
  // wouldn't count towards the timeout of a request that is yet to be sent.
  await expect.poll(() => countRequests(urls.search)).toBeGreaterThan(0);
  passTime(KZWEB2.config.openingTimeout);
  await failed;
  // A request that has run into its timeout is not repeated, unlike one that was answered with an
  // error, which gets four attempts.
  expect(await countRequests(urls.search)).toBe(1);
});

test('without a network, that is why a search fails', async () => {
  const { demo, search } = await startSite();
  await demo.setOffline(true);
  // The demo stops answering and the application is told that it is offline, which is a separate
  // step. The state belongs to the application and not to this site, so it is set back for the
  // tests that follow.
  ApplicationActions.setOfflineState(true);
  onTestFinished(() => void ApplicationActions.setOfflineState(false));
  await search();
  expect(SearchStore.getErrorMessage()).toBe(
    'The search has failed: No network connection available.\n\nTry again in a moment.',
  );
});

test('a log-out that is lost is sent once more as soon as the recorder answers', async () => {
  const { demo, server, logIn, search, countOpen, getLogOuts } = await startSite({ recorders: ['depot'] });
  await search();
  await demo.answer(urls.logout, { status: 503 });
  SearchActions.clearSearch();
  // Clearing the search sends one log-out for each of its two sessions, and both are answered with
  // 503. The test waits for the two, so that the sessions are known to be still open because of
  // that and not because nothing was sent.
  await expect.poll(async () => (await getLogOuts()).length).toBe(2);
  await logIn(); // in a dead spot, too, since the recorder is open to all
  expect(await countOpen()).toEqual([1, 1]);
  await demo.release(urls.logout);
  const hearFromRecorder = () => ServerActions.checkSessionSuccess(server, true);
  await expect
    .poll(() => {
      hearFromRecorder(); // what was sent before the release may still be refused
      return countOpen();
    })
    .toEqual([0, 0]);
  // Once both sessions are closed, another sign of life from the recorder must not send a further
  // log-out: the number has to stay as it is.
  const { length } = await getLogOuts();
  hearFromRecorder();
  expect(await getLogOuts()).toHaveLength(length);
});

test('after a new log-in the same is played in new sessions, as soon as they can be had', async () => {
  const { demo, logIn, search, countOpen, countRequests } = await startSite();
  await search();
  // A time away from the start of the search shows whether the new sessions go on where the user
  // was, since a search begun afresh could stand at minute 0 instead.
  SearchActions.setTime(minute(3));
  const [first, model] = [SearchStore.getNvrSearchId(), SearchStore.getMetadata()];
  await demo.endSessions();
  await logIn();
  await expect.poll(SearchStore.getNvrSearchId).not.toBe(first);
  expect(SearchStore.getTime()).toEqual(minute(3));
  // Identity is compared here, not content: the items are the very ones from before the log-in.
  expect(SearchStore.getMetadata()?.items).toBe(model?.items);
  await expect.poll(countOpen).toEqual([1, 1]);

  await demo.answer(urls.search, { status: 500 });
  // The id and the count are taken before the sessions end, as a base for the second round, in
  // which the web service answers with errors. One further request is expected, the half that
  // opened is closed, and the old id stays without an error message.
  const [second, count] = [SearchStore.getNvrSearchId(), await countRequests(urls.search)];
  await demo.endSessions();
  await logIn();
  await expect.poll(() => countRequests(urls.search)).toBe(count + 1);
  await expect.poll(countOpen).toEqual([0, 0]);
  expect([SearchStore.getNvrSearchId(), SearchStore.getErrorMessage()]).toEqual([second, null]);
  await demo.release(urls.search);
  // The next attempt is hurried with each look, because the one that is waiting may be set up only
  // after an earlier look.
  const hurryOn = () => {
    hurry();
    return SearchStore.getNvrSearchId();
  };
  await expect.poll(hurryOn).not.toBe(second);
  await expect.poll(countOpen).toEqual([1, 1]);
});

test('a search that fails for a lost log-in lets everybody know of that, and goes on with the next one', async () => {
  const { demo, server, logIn, search } = await startSite();
  await demo.endSessions();
  const noticed = nextAction(ServerActions.checkSessionError);
  // The search isn't awaited yet: it meets the ended sessions first, and has its result only after
  // the new log-in.
  const found = search();
  expect((await noticed).payload).toMatchObject({ server });
  await logIn();
  await found;
  await expect.poll(SearchStore.getNvrSearchId).not.toBeNull();
});

test('a search that is quicker than the log-in after a pause waits for that', async () => {
  const { demo, server, logIn, ask, countRequests } = await startSite();
  // The recorder counts as being logged in to again, although no log-in is under way. The first
  // attempt fails, and the next one has to wait for the log-in that the test announces further
  // down.
  ServiceActions.setRefreshing(server, true);
  await demo.answer(urls.search, { status: 500 });
  stopClock();
  const outcomes = watchOutcomes();
  ask();
  const countAttempts = () => countRequests(urls.search);
  await expect.poll(countAttempts).toBe(1);
  // Nine seconds pass in steps, and the demo is asked after each. Without the mark set above, such
  // an error would be followed by further attempts after short pauses.
  for (let seconds = 0; seconds < 9; seconds++) {
    passTime(1000);
    expect(await countAttempts()).toBe(1);
  }
  await demo.release(urls.search);
  await logIn();
  const getOutcomes = () => {
    passTime(500);
    return outcomes;
  };
  // One outcome in the whole list means that the failed first attempt was never reported to the
  // stores.
  await expect.poll(getOutcomes).toEqual([SearchActions.searchRetrieved.id]);
});

test('while a search plays, two sessions are open, however far it was widened', async () => {
  const { demo, server, search, countOpen } = await startSite();
  // The recording lies in the last of the three spans, minutes 20 to 30. The spans from 0 to 10
  // and from 10 to 20 are empty, so they need no sessions of their own once there is something to
  // play.
  await demo.setRecordings(server.id, { camera: 1 }, [{ start: +minute(25), end: +minute(28), flags: 0 }]);
  await search();
  await search({ start: minute(10), end: minute(20), isContinousSearch: true });
  await expect.poll(countOpen).toEqual([1, 1]); // the first, which an older web service needs to show anything
  await search({ start: minute(20), end: minute(30), isContinousSearch: true });
  goToTime(minute(25), 1);
  await expect.poll(countOpen).toEqual([1, 1]);
  expect(await resultsOf((callback) => SearchStore.getSearch()?.playing(callback))).toEqual([true]);
});

test('wherever a widened search is played, the recorder plays the search of that time, also after a new log-in', async () => {
  const { demo, logIn, search, countOpen } = await startSite();
  await search();
  await search({ start: minute(10), end: minute(20), isContinousSearch: true });
  const isPlayed = () => resultsOf((callback) => SearchStore.getSearch()?.playing(callback));
  // Returns the start of the search that is current after the jump, and whether the recorder plays
  // it. Minute 15 lies in the span from 10 to 20 and gives [minute(10), true], while minute 5
  // leads back to the span that starts at 0.
  const visit = async (time: Date) => {
    goToTime(time, 1);
    const { start } = SearchStore.getSearch() ?? {};
    return [start, ...(await isPlayed())];
  };
  expect(await visit(minute(15))).toEqual([minute(10), true]);
  expect(await visit(minute(5))).toEqual([minute(0), true]);
  await demo.endSessions();
  await logIn();
  // Here both spans hold recordings, so both pairs of sessions are opened again after the log-in,
  // and not only that of the span played last.
  await expect.poll(countOpen).toEqual([2, 2]);
  await expect.poll(() => visit(minute(15))).toEqual([minute(10), true]);
  expect(await visit(minute(5))).toEqual([minute(0), true]);
});

test('a camera that was deleted is left out as soon as a list lacks it, and later also of what widens a search', async () => {
  const { demo, server, search, countOpen } = await startSite({ recorders: ['depot'] });
  const fetchCameras = async () => {
    const listed = nextAction(ServerActions.fetchCamerasSuccess);
    ServerActions.fetchCameras(server);
    await listed;
    return CameraStore.getSourceCameras(server).slice(0, 2);
  };
  const cameras = await fetchCameras();
  // The two cameras are told apart by name. The empty default merely satisfies the type in case
  // the list is empty.
  const [deleted = '', left] = cameras.map(({ name }) => name);
  const request = { items: cameras.map((camera) => new Camera(camera)) };
  await search(request);
  const widened = { ...request, start: minute(10), end: minute(15), isContinousSearch: true };
  await demo.deleteItem(server.id, 'cameras', deleted);
  expect(await fetchCameras()).toEqual(cameras); // it isn't believed yet
  const others = CameraStore.getSourceCameras(server).filter(({ name }) => name !== deleted);
  // The shorter list is announced by hand, since the one that was just fetched still has the
  // deleted camera. From here on the application knows that it is gone, and the widening leaves it
  // out without a warning.
  ServerActions.fetchCamerasSuccess(server, others);
  await search(widened);
  expect([SearchStore.getErrorMessage(), getWarnings()]).toEqual([null, []]);

  // Now the list claims the camera again although the recorder has deleted it. The search learns
  // of that only from the recorder, so the user is warned that something was left out.
  ServerActions.fetchCamerasSuccess(server, [...cameras, ...others]);
  await search(request);
  expect(SearchStore.getItems().map(({ name }) => name)).toEqual([left]);
  expect(getWarnings()).toEqual(['Some sources were left out of this search.']);
  await expect.poll(countOpen).toEqual([1, 1]);
});

test('a search stays until the next one has answered, also through a moment in which nobody can', async () => {
  const { demo, search, countOpen, countRequests } = await startSite();
  await search();
  const first = SearchStore.getSearch();
  await demo.answer(urls.search, { status: 503 });
  // Minute -300 is five hours before the span that is shown, so a new search is needed. The store
  // has the new time at once but keeps the old search until the other has answered.
  playFrom(minute(-300));
  await expect.poll(() => countRequests(urls.search)).toBe(2);
  expect([SearchStore.getSearch(), SearchStore.getTime()]).toEqual([first, minute(-300)]);
  await demo.release(urls.search);
  await expect.poll(SearchStore.getSearch).not.toBe(first);
  expect(SearchStore.getErrorMessage()).toBe(null);
  await expect.poll(countOpen).toEqual([1, 1]);

  await demo.hold(urls.search);
  playFrom(minute(-900));
  // Minute -290 lies within reach of the search that is shown by now. The pending one for minute
  // -900 loses its purpose, and the sessions it still brings after the release are closed again.
  goToTime(minute(-290), 1); // who goes elsewhere needs it no longer
  expect(SearchStore.hasSuccessor()).toBe(false);
  await demo.release(urls.search);
  await expect.poll(countOpen).toEqual([1, 1]);
});

test('a drag ends the search that was to take the place of this one, which would have taken the time away from it', async () => {
  const { demo, search, countOpen, countRequests } = await startSite();
  await search();
  const first = SearchStore.getSearch();
  await demo.hold(urls.search);
  playFrom(minute(-300));
  await expect.poll(() => countRequests(urls.search)).toBe(2);
  beginDrag();
  // The drag sets minute 4, which the first search covers. If the pending search still took its
  // place, the time would jump to minute -300 at the release.
  dragToTime(minute(4));
  await demo.release(urls.search);
  await expect.poll(countOpen).toEqual([1, 1]);
  endDrag();
  expect([SearchStore.getSearch(), SearchStore.getTime()]).toEqual([first, minute(4)]);
});

test('a log-in while the span is widened goes on with what the wider span has brought', async () => {
  const { demo, server, logIn, ask, search, countOpen, countRequests } = await startSite();
  await demo.setRecordings(server.id, { camera: 1 }, [{ start: +minute(15), end: +minute(18), flags: 0 }]);
  await search();
  await demo.hold(urls.search);
  ask({ start: minute(10), end: minute(20), isContinousSearch: true });
  // The first request is the search from 0 to 10, and the second is the widening, which is held.
  // The log-in then adds a third for the new sessions, so that old and new are under way together.
  await expect.poll(() => countRequests(urls.search)).toBe(2);
  await logIn();
  await expect.poll(() => countRequests(urls.search)).toBe(3);
  const widened = nextAction(SearchActions.searchRetrieved);
  // One answer is let through, so that the wider span arrives while the new sessions are still
  // awaited. Its recording from 15 to 18 can then be played under the id taken below, which has to
  // change after the full release.
  await demo.releaseOne(urls.search);
  await widened;
  goToTime(minute(15), 1);
  const found = SearchStore.getNvrSearchId();
  await demo.release(urls.search);
  await expect.poll(SearchStore.getNvrSearchId).not.toBe(found);
  expect(SearchStore.getSearch()?.start).toEqual(minute(10));
  await expect.poll(countOpen).toEqual([1, 1]);
});

test('of several seeks on an older web service the last one wins', async () => {
  const { demo, search, countOpen, countRequests } = await startSite({ version: '9.6.0.0' });
  await search();
  // Moves the panels and asks for a search that starts at the chosen time, since this version
  // needs a new search for a seek. The end stays at minute 10, so a seek to minute 4 covers 4 to
  // 10.
  const seek = (time: Date) => {
    PanelActions.seekToTime(PanelGroupTypes.search, time);
    SearchActions.seekLegacySearch({ time, end: minute(10), items: SearchStore.getItems() });
  };
  await demo.hold(urls.search);
  seek(minute(2));
  await expect.poll(() => countRequests(urls.search)).toBe(2);
  // Both seeks are in flight when the hold is lifted. Whichever is answered first, the search that
  // stays has to start at minute 4, and the pair for minute 2 is closed.
  seek(minute(4));
  await expect.poll(() => countRequests(urls.search)).toBe(3);
  await demo.release(urls.search);
  await expect.poll(() => SearchStore.getSearch()?.start).toEqual(minute(4));
  await expect.poll(countOpen).toEqual([1, 1]);

  await demo.answer(urls.search, { status: 500 });
  seek(minute(6));
  await expect.poll(getWarnings).toEqual(['The recording cannot be played from the chosen time.']);
  // A failed seek puts the time back to minute 4, where the search that is still open can play.
  expect(SearchStore.getTime()).toEqual(minute(4));
  await expect.poll(countOpen).toEqual([1, 1]);
});

// The number of requests is counted after a search and its widening. A refusal is final, so the
// widening doesn't ask again and the count stays 1. A list that can't be read may be better next
// time, so it is awaited and asked for anew.
test.each([
  {
    fault: 'refuses the log-in',
    path: `${ARCHIVE_PATH}/users/login`,
    answer: { status: 401 },
    requests: 1,
    isAwaited: false,
    reason: 'The cloud archive refuses the log-in.',
  },
  {
    fault: 'refuses all else',
    path: `${ARCHIVE_PATH}/cameras`,
    answer: { status: 403 },
    requests: 1,
    isAwaited: false,
    reason: 'The cloud archive cannot be searched.',
  },
  {
    fault: 'lists no cameras',
    path: `${ARCHIVE_PATH}/cameras`,
    answer: { body: {} },
    requests: 4, // the second page of each search may hold what the first one lacks
    isAwaited: true,
    reason: 'The cloud archive does not answer.\n\nTry again in a moment.',
  },
])(
  'a cloud that $fault hides nothing of the recorder',
  async ({ path, answer, requests, isAwaited, reason }) => {
    const { demo, server, target: archiveTarget, copy, search, countRequests } = await startSite();
    await demo.setRecordings(server.id, { camera: 1 }, [{ start: +minute(0), end: +minute(5), flags: 0 }]);
    await demo.answer(path, answer);
    await search({ archiveTarget });
    // The recorder has minutes 0 to 5. Minute 1 is playable whatever the cloud does, but at minute
    // 8 the recorder has nothing, and the finding there depends on how the cloud has failed.
    const getFindings = () => [1, 8].map((count) => SearchStore.getMetadata()?.getFinding(minute(count)));
    expect(getFindings()).toEqual(['playable', isAwaited ? 'notAnswered' : 'refused']);
    // A refused cloud leaves nothing more to wait for, so the coverage is complete. It stays
    // incomplete while an answer may still come.
    expect(SearchStore.getMetadata()?.coverage.isComplete()).toBe(!isAwaited);
    SearchActions.searchTimedOut(); // says nothing of recordings that the cloud may have
    await search({ archiveTarget, start: minute(10), end: minute(15), isContinousSearch: true });
    expect(getWarnings()).toEqual(['An error occurred while searching the cloud archive.']);
    expect(await countRequests(path)).toBe(requests);

    // Without the recorder's own camera there is nothing to fall back on, so the fault that was a
    // mere warning above becomes the reason for a failed search.
    await search({ items: [new Camera(copy)], archiveTarget });
    expect(SearchStore.getErrorMessage()).toBe(`The search has failed: ${reason}`);
  },
);

test('a log-in to the cloud that was changed on the recorder is fetched there, and the search goes on with it', async () => {
  const { server, target, search, countRequests } = await startSite();
  // The copy is deep, because the password is changed in it. The target itself must keep the right
  // one, as it is compared below with what the store ends up with.
  const archiveTarget = structuredClone(target);
  archiveTarget.config.search.password = 'of last year';
  ArchiveActions.fetchArchiveTargetsSuccess(server, [archiveTarget]);
  await search({ archiveTarget });
  expect(SearchStore.getArchiveTarget()).toMatchObject({ config: target.config });
  expect(SearchStore.getMetadata()?.coverage.hasRefusal()).toBe(false);
  // One log-in is tried with the old password, and one with the password fetched from the
  // recorder.
  expect(await countRequests(`${ARCHIVE_PATH}/users/login`)).toBe(2);
});

test('a copy of which the cloud refuses to tell is not taken for one without recordings', async () => {
  const { demo, server, target: archiveTarget, copy, search } = await startSite();
  // The cloud accepts the log-in and lists the camera, and just the request for the clips of this
  // camera is refused. The message has to name the refusal, since an empty result would suggest
  // that nothing was recorded.
  await demo.answer(`${ARCHIVE_PATH}/cameras/c-${server.id}-1/archives`, { status: 403 });
  await search({ items: [new Camera(copy)], archiveTarget });
  expect(SearchStore.getErrorMessage()).toBe('The search has failed: The cloud archive cannot be searched.');
});

test('what the cloud refuses to tell of a copy stays open, also once it has answered for another one', async () => {
  const { demo, server, target: archiveTarget, search } = await startSite();
  const [sources] = await resultsOf<[KZWEB2.Camera[], KZWEB2.Server]>((done) => server.getCameras(done));
  const items = sources.slice(0, 3).map((source) => new Camera(ArchiveCamera.fromCamera(source, { id: 1 })));
  const clipsOf = (camera: number) => `${ARCHIVE_PATH}/cameras/c-${server.id}-${camera}/archives`;
  // The first copy is refused for good and the second fails for the time being, while the third
  // answers normally, so that the search as a whole has a result.
  await demo.answer(clipsOf(1), { status: 403 });
  await demo.answer(clipsOf(2), { status: 500 });
  await search({ items, archiveTarget });
  const getFindings = () => {
    // Each look hurries the next attempt, which the second copy needs to be asked again. The first
    // has to stay refused through all of them.
    hurry();
    return items.slice(0, 2).map((item) => SearchStore.getMetadata()?.getFinding(minute(1), item));
  };
  expect(getFindings()).toEqual(['refused', 'notAnswered']);
  // Clips from minute 0 to 3 make the second copy playable at minute 1 once its path is released.
  // The path of the first isn't released.
  await demo.setClips(server.id, 2, [{ start: +minute(0), end: +minute(3) }]);
  await demo.release(clipsOf(2));
  await expect.poll(getFindings).toEqual(['refused', 'playable']);
});

test.each([
  { fault: 'fails', answer: { status: 500 } },
  { fault: 'is silent', answer: { fault: 'silence' } },
] as const)(
  'a recorder that $fault hides nothing of the cloud, and joins the search once it answers',
  async ({ answer }) => {
    const { demo, server, logIn, target: archiveTarget, ask, countOpen } = await startSite();
    // The cloud has minutes 2 to 3 only. Minute 1 therefore shows what is known of the recorder,
    // and minute 2 what the cloud contributes.
    await demo.setClips(server.id, 1, [{ start: +minute(2), end: +minute(3) }]);
    await demo.answer(urls.search, answer);
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const getFindings = () => [1, 2].map((count) => SearchStore.getMetadata()?.getFinding(minute(count)));
    // Hides the imported function of the same name: the clock here is the one faked above, which
    // holds nothing but timeouts. The findings are returned so that a poll can move the time and
    // look in one go.
    const passTime = () => {
      vi.advanceTimersByTime(1000);
      return getFindings();
    };
    ask({ archiveTarget });
    await expect.poll(passTime).toEqual(['notAnswered', 'playable']);
    expect([SearchStore.getNvrSearchId(), SearchStore.getErrorMessage()]).toEqual([null, null]);
    playOn(minute(1));
    // Playing from minute 1 moves on to minute 2, the first time that can be played while the
    // recorder is missing.
    expect(SearchStore.getTime()).toEqual(minute(2));

    await demo.release(urls.search);
    const hurryOn = () => {
      hurry();
      return passTime();
    };
    // After the release the recorder fills minute 1, and the search has an id of its own for the
    // first time. The log-in further down checks that sessions which joined late are replaced like
    // others.
    await expect.poll(hurryOn).toEqual(['playable', 'playable']);
    expect(SearchStore.getSearch()?.start).toEqual(minute(0));
    await expect.poll(countOpen).toEqual([1, 1]);

    const joined = SearchStore.getNvrSearchId();
    await demo.endSessions();
    await logIn();
    await expect.poll(SearchStore.getNvrSearchId).not.toBe(joined);
    await expect.poll(countOpen).toEqual([1, 1]);
  },
);

test('what a recorder has found late for a log-in that was replaced meanwhile is opened in the new one', async () => {
  const { demo, server, logIn, target: archiveTarget, ask, countOpen } = await startSite();
  await demo.setClips(server.id, 1, [{ start: +minute(2), end: +minute(3) }]);
  await demo.hold(urls.search);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  ask({ archiveTarget });
  const isCloudShown = () => {
    vi.advanceTimersByTime(1000);
    return SearchStore.getMetadata()?.hasEventForTime(minute(2));
  };
  await expect.poll(isCloudShown).toBe(true);
  // The log-in comes while the recorder's answer is still held, and after the cloud has been shown
  // alone. What the recorder then finds belongs to a session of the former log-in.
  await logIn();
  await demo.release(urls.search);
  const getSessions = async () =>
    (await demo.requests(urls.search)).map(({ query }) => new URLSearchParams(query).get('s'));
  // The last request must carry the session of the new log-in, which shows that the search was
  // opened again there and not merely kept.
  await expect.poll(async () => (await getSessions()).at(-1)).toBe(server.sessionId);
  await expect.poll(countOpen).toEqual([1, 1]);
});

test.each([urls.search, urls.metadata])(
  'who has lost the right to search hears so, whatever the cloud has, also where %s is refused last',
  async (last) => {
    const { demo, server, target: archiveTarget, search, countRequests } = await startSite();
    await demo.setClips(server.id, 1, [{ start: +minute(2), end: +minute(3) }]);
    await demo.takeRights(server.id, 'search');
    // The delay decides which of the two refusals arrives last. The message must be the same in
    // both orders, and the clips of the cloud must not hide it.
    await demo.delay(last, 200);
    await search({ archiveTarget });
    expect(SearchStore.getErrorMessage()).toBe('The search has failed: No permission to search.');
    // A missing right is no passing fault, so a single request for metadata is sent and no other
    // attempt follows.
    expect(await countRequests(urls.metadata)).toBe(1);
  },
);

test('a recorder that denies the right to search ends what is played from the cloud, but not for a lost log-in', async () => {
  const { demo, server, logIn, target: archiveTarget, ask, countRequests } = await startSite();
  await demo.setClips(server.id, 1, [{ start: +minute(2), end: +minute(3) }]);
  // Only the metadata fails at first, which leaves the cloud as the one source that can be shown,
  // with the recorder still being asked in the background.
  await demo.answer(urls.metadata, { status: 500 });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  ApplicationActions.changePage(PageTypes.search);
  ask({ archiveTarget });
  const isCloudShown = () => {
    vi.advanceTimersByTime(1000);
    return SearchStore.getMetadata()?.hasEventForTime(minute(2));
  };
  await expect.poll(isCloudShown).toBe(true);
  const passTime = () => {
    vi.advanceTimersByTime(1000);
    hurry();
  };
  // The sessions end before the errors are lifted, so that from now on the recorder refuses for
  // the lost log-in and no longer fails.
  await demo.endSessions();
  await demo.release(urls.metadata);
  const count = await countRequests(urls.metadata);
  const countSince = async () => {
    passTime();
    return (await countRequests(urls.metadata)) - count;
  };
  // More than two further requests prove that the refusal was met repeatedly, and yet the search
  // is still active.
  await expect.poll(countSince).toBeGreaterThan(2);
  expect(SearchStore.isActive()).toBe(true);

  // The right is taken before the log-in is renewed. The next refusal then can't be due to the
  // log-in, and it has to end the search and lead back to the page where one is set up.
  await demo.takeRights(server.id, 'search');
  await logIn();
  const isActive = () => {
    passTime();
    return SearchStore.isActive();
  };
  await expect.poll(isActive).toBe(false);
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.searchSelection);
});

test('what a recorder is still writing is waited for where it was asked for', async () => {
  const { demo, server, search, countOpen } = await startSite({ writingTime: 20_000 });
  const now = Date.now();
  // The recording reaches an hour to either side of now, so the recorder always has more to write.
  // With a writing time of 20 seconds, what can be found ends about 20 seconds ago, though the
  // search asks for 30 seconds ahead.
  const recording = { start: now - 3_600_000, end: now + 3_600_000, flags: 0 };
  await demo.setRecordings(server.id, { camera: 1 }, [recording]);
  const end = new Date(now + 30_000);
  const request = { start: new Date(now - 30_000), end, reach: 'within' } as const;
  await search(request);
  const written = SearchStore.getMetadata()?.coverage.span.end ?? end;
  // The limit is 19 seconds and not 20, which leaves a second for rounding and for the time the
  // test takes.
  expect(Date.now() - written.getTime()).toBeGreaterThan(19_000);

  const answered = nextAction(SearchActions.searchRetrieved);
  // The successor follows on from the end of what was written. Its first answer brings nothing
  // new, so it has to go on waiting, which the pending successor shows below.
  SearchActions.getSearch({ ...request, items: SearchStore.getItems(), follows: written, isSuccessor: true });
  await expect.poll(async () => (await demo.requests(urls.metadata))[1]?.endedAt).toBeGreaterThan(0);
  expect(SearchStore.hasSuccessor()).toBe(true);
  // However long it has waited by now, a moment in which nobody answers ends nothing.
  const { now: getNow } = performance;
  // The original function is called within the replacement, so time still runs, but a minute
  // ahead. A limit on the whole waiting time would be exceeded by that.
  vi.spyOn(performance, 'now').mockImplementation(() => getNow.call(performance) + 60_000);
  onTestFinished(() => void vi.restoreAllMocks());
  await demo.answerOne(urls.metadata, { status: 503 });
  await demo.setWritingTime(server.id, 0);
  await answered;
  // What was written ended about 20 seconds ago, so 10 seconds later is still in the past, and is
  // found now that the recorder writes without delay.
  expect(SearchStore.getMetadata()?.hasEventForTime(new Date(written.getTime() + 10_000))).toBe(true);
  await expect.poll(countOpen).toEqual([1, 1]);
});

test('a recorder that has recorded up to the second in which a search ends has written all of it', async () => {
  const { demo, server, search } = await startSite();
  // The end falls in the middle of a second: at 12:00:40.200 it is 12:00:30.500. The coverage has
  // to reach that half second, though the recorder may count in whole ones.
  const end = new Date(new Date().setMilliseconds(500) - 10_000);
  const recording = { start: end.getTime() - 60_000, end: end.getTime() + 60_000, flags: 0 };
  await demo.setRecordings(server.id, { camera: 1 }, [recording]); // by itself, it pauses at some times of day
  await search({ start: new Date(end.getTime() - 20_000), end, reach: 'within' });
  expect(SearchStore.getMetadata()?.coverage.span.end).toEqual(end);
});

test('a silent cloud holds up what the recorder has found for some seconds only', async () => {
  const { demo, target: archiveTarget, ask, countOpen } = await startSite();
  await demo.answer(`${ARCHIVE_PATH}/users/login`, { fault: 'silence' });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  ask({ archiveTarget });
  await expect.poll(countOpen).toEqual([1, 1]);
  // The recorder's answer must be in before the clock is moved, so that the empty metadata below
  // is due to the cloud alone.
  await expect.poll(async () => (await demo.requests(urls.metadata))[0]?.endedAt).toBeGreaterThan(0);
  expect(SearchStore.getMetadata()).toBe(null);
  const waitForCloud = () => {
    // Ten seconds at a time outlast the patience with the cloud. The result then holds minute 1,
    // which comes from the recorder.
    vi.advanceTimersByTime(10_000);
    return SearchStore.getMetadata()?.hasEventForTime(minute(1));
  };
  // The recorder has answered, but a busy page may read that later, and only then grow impatient.
  await expect.poll(waitForCloud, { interval: 1000 }).toBe(true);
});

test('a cloud that is slow to tell of one camera has not failed', async () => {
  const { demo, server, target: archiveTarget, ask } = await startSite();
  const [sources] = await resultsOf<[KZWEB2.Camera[]]>((callback) => server.getCameras(callback));
  const items = sources.slice(0, 2).map((source) => {
    const copy = ArchiveCamera.fromCamera(source, archiveTarget);
    return new Camera(source, copy && [new Camera(copy)]);
  });
  const getPath = (id: unknown) => `${ARCHIVE_PATH}/cameras/c-${server.id}-${id}/archives`;
  const [told, slow] = sources.map(({ id }) => getPath(id));
  await demo.answer(`${slow}`, { fault: 'silence' });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  ask({ items, archiveTarget });
  // The recorder and the first camera in the cloud have answered before time passes. Just the
  // second camera is open then, which is what tells a slow cloud from one that has failed.
  for (const path of [urls.metadata, `${told}`])
    await expect.poll(async () => (await demo.requests(path))[0]?.endedAt).toBeGreaterThan(0);
  const waitForCloud = () => {
    vi.advanceTimersByTime(10_000);
    return SearchStore.getMetadata()?.coverage.isComplete();
  };
  // The value must be false and not undefined: a result is shown by then, and it is known to be
  // incomplete. No warning goes with it.
  await expect.poll(waitForCloud, { interval: 1000 }).toBe(false);
  expect(getWarnings()).toEqual([]);
});

/** Two pages of which the first is damaged: nobody knows what it held. */
const halfList = [{ body: {} }, { body: { message: [{ id: 'f-1', mac_address: '00163eff0000_1' }] } }];

// The search and one repetition make 2 requests where the list fails at once. A damaged first page
// doesn't keep the second from being asked for, so two rounds of two pages make 4.
test.each([
  { fault: 'has failed', answers: [{ status: 500 }], requests: 2 },
  { fault: 'has sent a damaged page', answers: [...halfList, ...halfList], requests: 4 },
])('a cloud that $fault is asked again, and what it has joins the search', async ({ answers, requests }) => {
  const { demo, server, target: archiveTarget, search } = await startSite();
  await demo.setRecordings(server.id, { camera: 1 }, []);
  await demo.setClips(server.id, 1, [{ start: +minute(2), end: +minute(3) }]);
  await demo.answer(`${ARCHIVE_PATH}/cameras`, ...answers);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const getFindings = () => [1, 2].map((count) => SearchStore.getMetadata()?.getFinding(minute(count)));
  await search({ archiveTarget });
  expect(getFindings()).toEqual(['notAnswered', 'notAnswered']);

  // Time moves just far enough for the second round. The path is released after the requests are
  // counted, so that this round still meets the faulty answers.
  vi.advanceTimersByTime(5000);
  await expect.poll(async () => (await demo.requests(`${ARCHIVE_PATH}/cameras`)).length).toBe(requests);
  await demo.release(`${ARCHIVE_PATH}/cameras`);
  const passPause = () => {
    vi.advanceTimersByTime(10_000);
    return getFindings();
  };
  // The recorder was emptied above, so minute 1 can be called unrecorded only after the cloud has
  // told of its clips, which cover minutes 2 to 3.
  await expect.poll(passPause, { interval: 1000 }).toEqual(['nothingRecorded', 'playable']);
});

test('the log-in to a cloud is renewed as soon as its clips fail', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const { target: archiveTarget, search, countRequests } = await startSite();
  const countLogins = () => countRequests(`${ARCHIVE_PATH}/users/login`);
  await search({ archiveTarget });
  // Twenty seconds without a fault must not renew the log-in, which shows that the second one
  // further down is due to the panels and not to the clock.
  vi.advanceTimersByTime(20_000);
  expect(await countLogins()).toBe(1);
  for (const slot of [0, 1])
    PanelActions.setPanelPlaybackState(PanelGroupTypes.search, slot, PlaybackState.sourcesExhausted);
  await expect.poll(countLogins).toBe(2);
});

test('who prefers the recorder asks the cloud only if that has nothing', async () => {
  const { demo, server, target: archiveTarget, search, countRequests } = await startSite();
  const countLogins = () => countRequests(`${ARCHIVE_PATH}/users/login`);
  await search({ archiveTarget, prefersRecorder: true });
  // The recorder has something to show in this span, so the cloud isn't even logged in to. After
  // the recordings are removed the same request goes on to the cloud.
  expect(await countLogins()).toBe(0);
  await demo.setRecordings(server.id, { camera: 1 }, []);
  await demo.setClips(server.id, 1, [{ start: +minute(2), end: +minute(3) }]);
  await search({ archiveTarget, prefersRecorder: true });
  expect(await countLogins()).toBe(1);
  expect(SearchStore.getMetadata()?.isPlayable()).toBe(true);
});

test('a pause ends the search before the log-in to the web service', async () => {
  startFakePhone();
  const { demo, search, countOpen } = await startSite({ serviceLogin: 'qdm' });
  await search();
  // The requests of the set-up are forgotten, so that the list below starts with the pause. Both
  // log-outs of the search are held, and the one of the web service must not appear until they are
  // answered.
  await demo.forgetRequests();
  await demo.hold(urls.logout);
  ApplicationActions.setRunState(true);
  // Preflight requests, which the browser sends by itself, are left out, as they would disturb the
  // order that is compared.
  const getPaths = async () =>
    (await demo.requests()).filter(({ method }) => method !== 'OPTIONS').map(({ path }) => path);
  await expect.poll(getPaths).toEqual([urls.logout, urls.logout]);
  await demo.release(urls.logout);
  await expect.poll(getPaths).toEqual([urls.logout, urls.logout, urls.authLogout]);
  expect(await countOpen()).toEqual([0, 0]);
});

test.each([
  { end: 'a pause', by: () => ApplicationActions.setRunState(true) },
  {
    end: 'a pause on a page above it',
    above: PageTypes.systemAlerts,
    by: () => ApplicationActions.setRunState(true),
  },
  { end: 'another page', by: () => ApplicationActions.changePage(PageTypes.live) },
])('a search that $end has ended is where the next one is set up', async ({ above, by }) => {
  const { search } = await startSite();
  ApplicationActions.changePage(PageTypes.search);
  await search();
  // The item is noted before the search ends, to be compared with what the selection page is given
  // afterwards.
  const [searched] = SearchStore.getItems();
  if (above) ApplicationActions.changePage(above);
  by();
  await expect.poll(() => SearchSelectionStore.getState().items).toMatchObject([{ key: searched?.key }]);
  expect(SearchStore.isActive()).toBe(false);
});

test('a search gets digital-PTZ views of its own, also after a failure and a new log-in', async () => {
  const { demo, server, logIn, search } = await startSite({ recorders: ['depot'] });
  const views = new DigitalPtzManager();
  onTestFinished(() => views.cleanup());
  const [cameras] = await resultsOf<[KZWEB2.Camera[], KZWEB2.Server]>((done) => server.getCameras(done));
  const canteen = cameras.find(({ id }) => `${id}` === `${cameraIds.canteen}`);
  const [live] = await resultsOf<[KZWEB2.Camera]>((done) => canteen?.createDigitalPtzCamera(done, 'dewarp'));
  const getShown = () => PanelStore.getCameraForSlot(PanelGroupTypes.search, 0)?.camera;
  const openViews = async () => (await demo.openViews(server.id)).map(({ id }) => `${id}`);

  const wishes = { path: urls.digitalPtz, method: 'GET' };
  // The request for a view fails at first, so the search shows the plain camera. Once it is
  // released, the view is made and takes over the slot.
  await demo.answer(wishes, { status: 500 });
  await search({ items: [new Camera(live)] });
  expect(getShown()?.key).toBe(getCameraKey(canteen as KZWEB2.Camera));
  await demo.release(wishes);
  hurry();
  await expect.poll(() => getShown()?.getDigitalPtzType()).toBe('dewarp');
  const first = getShown();
  // The search has a view of its own and not that of the live page, yet its metadata is found
  // under the camera from which the view was made.
  expect(first?.key).not.toBe(getCameraKey(live));
  expect(SearchStore.getMetadata()?.findItem(first as Camera)?.source.key).toBe(
    getCameraKey(canteen as KZWEB2.Camera),
  );
  // One view belongs to the live page and one to the search. The ended sessions below take both
  // away, and just that of the search is made again, which leaves 1.
  expect(await openViews()).toHaveLength(2);

  await demo.endSessions();
  await logIn();
  await expect.poll(() => getShown()?.key).not.toBe(first?.key);
  await expect.poll(openViews).toHaveLength(1);
  const [former, searchId] = [getShown()?.key, SearchStore.getNvrSearchId()];
  PanelActions.setFocusCamera({ groupId: PanelGroupTypes.search, slot: 0, camera: getShown() });
  playFrom(minute(-300)); // searches anew
  // The id may be null for a moment between two searches. That counts as unchanged here, so the
  // poll waits for a new id.
  await expect.poll(() => SearchStore.getNvrSearchId() ?? searchId).not.toBe(searchId);
  await expect.poll(() => getShown()?.key).not.toBe(former);
  expect(getShown()?.getDigitalPtzType()).toBe('dewarp');
  // The focus was set to the view of the former search, and must have moved on to the view that
  // replaced it.
  expect(PanelStore.getFocusCamera(PanelGroupTypes.search)?.camera).toBe(getShown());
  await expect.poll(openViews).toHaveLength(1);
  SearchActions.clearSearch();
  await expect.poll(openViews).toEqual([]);
});

test('a search looks where the live view does, and what the user wants to see meanwhile is recorded, too', async () => {
  const { demo, server, ask, search } = await startSite({ recorders: ['depot'] });
  const views = new DigitalPtzManager();
  onTestFinished(() => views.cleanup());
  const [cameras] = await resultsOf<[KZWEB2.Camera[], KZWEB2.Server]>((done) => server.getCameras(done));
  const canteen = cameras.find(({ id }) => `${id}` === `${cameraIds.canteen}`);
  const [live] = await resultsOf<[KZWEB2.Camera]>((done) => canteen?.createDigitalPtzCamera(done, 'dewarp'));
  await answerOf((callback) => live.recallPtzPreset('2', callback));
  const getView = () => {
    const source = PanelStore.getCameraForSlot(PanelGroupTypes.search, 0)?.camera.source;
    return source instanceof KZWEB2.Camera ? source : undefined;
  };
  const listRecalls = async () =>
    (await demo.requests(urls.ptz)).flatMap(({ form }) =>
      new Map(form).get('preset') === '2' ? Number(new Map(form).get('camera')) : [],
    );
  await search({ items: [new Camera(live)] });
  expect(getView()?.digitalPtzType).toBe('dewarp');
  // The first recall is the test's own on the live view. The second must come from the search,
  // which brings its view to the same place.
  expect(await listRecalls()).toEqual([live.id, getView()?.id]);

  await demo.hold(urls.search);
  ask({ items: [new Camera(canteen)] });
  const camera = new Camera(canteen);
  // The view is asked for while the search is still held, and the slot shows none until the search
  // is there. It then has to belong to the session of the search, as the last check tells.
  PanelActions.createDigitalPtzForSlot({ id: PanelGroupTypes.search, slot: 0, camera, type: 'panorama' });
  await expect.poll(async () => (await demo.requests(urls.search)).length).toBe(2);
  expect(getView()?.digitalPtzType).toBeNull();
  await demo.release(urls.search);
  await expect.poll(() => getView()?.digitalPtzType).toBe('panorama');
  expect(getView()?.server.sessionId).toBe(SearchStore.getNvrSearchId());
});

test('a search is kept while it lasts, and made anew where a web service has restarted without a log-in', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const { demo, logIn, ask, search, countOpen } = await startSite({ recorders: ['depot'] });
  await demo.stopRetrieval(0, 'errorSpace');
  ask(); // is over before it has begun
  await search();
  const first = SearchStore.getNvrSearchId();
  await demo.forgetRequests();
  vi.advanceTimersByTime(5000);
  await expect.poll(() => SearchStore.getRetrievalFault()?.status).toBe(KZWEB2.SearchStatusType.errorSpace);
  vi.advanceTimersByTime(15_000);
  const getPaths = async () => (await demo.requests()).map(({ path }) => path).sort();
  // The paths are sorted on both sides, because how often each is asked matters here, and not in
  // which order.
  await expect.poll(getPaths).toEqual([urls.login, urls.searchStatus, urls.searchStatus].sort());

  // Such a log-in succeeds by itself, also in a dead spot: what is open is asked for, and not replaced.
  await demo.forgetRequests();
  await logIn();
  await expect.poll(getPaths).toEqual([urls.login, urls.searchStatus].sort());

  await demo.endSessions();
  // No log-in is announced this time. The lost session has to be noticed within 20 seconds by the
  // manager's own checks, which then open a new pair.
  vi.advanceTimersByTime(20_000);
  await expect.poll(SearchStore.getNvrSearchId).not.toBe(first);
  await expect.poll(countOpen).toEqual([1, 1]);
  SearchActions.clearSearch();
  await expect.poll(countOpen).toEqual([0, 0]);
  // Just intervals are faked in this test, so a count of 0 means that the ended search has left
  // none running.
  expect(vi.getTimerCount()).toBe(0);
});
