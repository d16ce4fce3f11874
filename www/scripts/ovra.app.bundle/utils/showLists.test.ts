/*
 * Runs the renewal of lists against a demo site and looks at the requests, the stores and the
 * log-ins that result. Each test connects a site, moves the clock on so that the lists no longer
 * count as fresh, and then starts showLists or showPageLists. The function that these return ends
 * the renewal, so it goes to onTestFinished, or the renewal would run on into the next test.
 * Answers come asynchronously, which is why results are polled for.
 */
import { Moment } from '@brinmoor/recordings';
import { expect, onTestFinished, test, vi } from 'vitest';
import { resultsOf } from '../../../../test/browser/answerOf';
import { connectSite } from '../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import { urls } from '../../api-v2/head/urls';
import ApplicationActions from '../actions/ApplicationActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import PanelActions from '../actions/PanelActions';
import SearchSelectionActions from '../actions/SearchSelectionActions';
import ViewActions from '../actions/ViewActions';
import { PageTypes } from '../libs/PageTypes';
import { getClientViewData, getViewData } from '../stores/aggregators/View';
import CameraStore from '../stores/CameraStore';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import PanelStore from '../stores/PanelStore';
import ServerStore from '../stores/ServerStore';
import { toCamera } from '../types/Camera';
import { getServerKey } from '../types/StoreUtils';
import { showLists } from './showLists';
import { showPageLists } from './showPageLists';

test('a log-in under which a list is refused that was there before is replaced, since rights come with it', async () => {
  const { demo } = await connectSite();
  const [server] = ServerStore.getServers();
  if (!server) throw new Error('There is no recorder.');
  // Kept as a value, because the server object stays the same while its session changes: the poll
  // below compares the two.
  const { sessionId } = server;
  // showLists asks only for lists whose state is 'known', so the views must have come with
  // connectSite before this refusal is set up.
  await demo.answer(urls.getViewList, { body: { success: false, errorText: 'Not permitted' } });
  vi.advanceTimersByTime(2000); // a list that has just come isn't asked for
  onTestFinished(showLists([ViewActions.fetchViews]));
  await expect.poll(() => server.isLoggedIn() && server.sessionId !== sessionId).toBe(true);
});

test('a log-in that has ended gets no event profiles and no refusal: it is replaced, and the known ones stay', async () => {
  const { demo } = await connectSite();
  const [server] = ServerStore.getServers();
  if (!server) throw new Error('There is no recorder.');
  const { sessionId } = server;
  const known = EventMonitoringStore.getProfiles();
  // Guards the last comparison: two empty lists would be equal as well, and the test would prove
  // nothing.
  expect(known).not.toHaveLength(0);
  await demo.endSession(sessionId);
  vi.advanceTimersByTime(2000);
  onTestFinished(showLists([EventMonitoringActions.fetchProfiles]));
  await expect.poll(() => server.isLoggedIn() && server.sessionId !== sessionId).toBe(true);
  expect(EventMonitoringStore.getProfiles()).toEqual(known);
});

test('cameras are listed under the log-in, also while a panel shows a view that belongs to a search', async () => {
  const { demo } = await connectSite();
  const [server] = ServerStore.getServers();
  const camera = server && CameraStore.getSourceCameras(server)[0];
  if (!camera) throw new Error('There is no camera.');
  // A copy of the camera whose server carries session 0x99, so that a request under the view's
  // log-in can be told from one under the recorder's.
  const view = Object.assign(camera.cloneCamera(), {
    server: server.withSession('0x99'),
    sourceCamera: camera,
  });
  PanelActions.setCamera({ id: 'search', camera: toCamera(view), slot: 0 });
  ApplicationActions.changePage(PageTypes.search);
  vi.advanceTimersByTime(2000);
  onTestFinished(showPageLists());
  // Reads from the query of each camera list request the session under which it was sent.
  const getSessions = async () =>
    (await demo.requests(urls.getCameraList)).map(({ query }) => new URLSearchParams(query).get('s'));
  await expect.poll(getSessions).toEqual([server.sessionId]);
});

test('what a panel waits for is looked for at once, for as long as its page is shown', async () => {
  const { demo } = await connectSite();
  const server = serverNamed('North Gate');
  await demo.addItem(1, 'cameras', 'Fence');
  // Asked of the server directly and not through the stores, which gives the test the id of the
  // new camera while the app doesn't know it yet.
  const [cameras] = await resultsOf<[readonly KZWEB2.Camera[]]>((callback) => server.getCameras(callback));
  const fence = cameras.find(({ name }) => name === 'Fence');
  if (!fence) throw new Error('The camera was not added.');
  ApplicationActions.changePage(PageTypes.live);
  vi.advanceTimersByTime(5000);
  onTestFinished(showPageLists());
  const item = {
    index: 0,
    serverKey: getServerKey(server),
    item: fence.id,
    type: KZWEB2.ViewSlotItemTypes.camera,
  };
  const view = { name: '', size: 1, items: [item] };
  PanelActions.setClientView(getClientViewData('live', view));
  const getShown = () => PanelStore.getCameras('live').map(({ camera }) => camera.name);
  // The view names a camera that isn't listed yet, so the panel starts empty. Without this check,
  // the poll below could succeed without any new list.
  expect(getShown()).toEqual([]);
  // After five seconds, it would be found in any case.
  await expect.poll(getShown, { timeout: 3000 }).toEqual(['Fence']);
});

test('a view is renewed while it is shown: somebody may change it on its recorder', async () => {
  const { demo } = await connectSite();
  ApplicationActions.changePage(PageTypes.live);
  PanelActions.setView(getViewData('live', new KZWEB2.View('Gates')));
  vi.advanceTimersByTime(2000);
  // Drops the requests made up to here, so that the single one expected below can only be a
  // renewal.
  await demo.forgetRequests();
  onTestFinished(showPageLists());
  await expect.poll(() => demo.requests(urls.getViewList)).toHaveLength(1);
});

test.each([PageTypes.searchSelection, PageTypes.previousSearches])(
  '%s renews the cameras of its recorder, and how its cloud archive is searched',
  async (page) => {
    const { demo } = await connectSite();
    const camera = CameraStore.getCameras()[0];
    if (!camera) throw new Error('There is no camera.');
    // Has to come before recordHistory, which is given a time but no cameras.
    SearchSelectionActions.setItems([camera]);
    SearchSelectionActions.recordHistory(new Moment(new Date()));
    ApplicationActions.changePage(page);
    vi.advanceTimersByTime(2000);
    const count = () =>
      Promise.all(
        [urls.getCameraList, urls.archiveTargets].map(async (url) => (await demo.requests(url)).length),
      );
    // Connecting may have asked for either list already, so the test counts from here: with [1, 0]
    // before, the poll waits for [2, 1].
    const listed = await count();
    onTestFinished(showPageLists());
    await expect.poll(count).toEqual(listed.map((times) => times + 1));
  },
);
