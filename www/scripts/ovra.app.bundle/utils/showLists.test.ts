import { expect, onTestFinished, test, vi } from 'vitest';
import { connectSite } from '../../../../test/browser/connectedSite';
import { urls } from '../../api-v2/head/urls';
import ApplicationActions from '../actions/ApplicationActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import PanelActions from '../actions/PanelActions';
import ViewActions from '../actions/ViewActions';
import { PageTypes } from '../libs/PageTypes';
import CameraStore from '../stores/CameraStore';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import ServerStore from '../stores/ServerStore';
import { toCamera } from '../types/Camera';
import { showLists } from './showLists';
import { showPageLists } from './showPageLists';

test('a log-in under which a list is refused that was there before is replaced, since rights come with it', async () => {
  const { demo } = await connectSite();
  const [server] = ServerStore.getServers();
  if (!server) throw new Error('There is no recorder.');
  const { sessionId } = server;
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
  const view = Object.assign(camera.cloneCamera(), {
    server: server.withSession('0x99'),
    sourceCamera: camera,
  });
  PanelActions.setCamera({ id: 'search', camera: toCamera(view), slot: 0 });
  ApplicationActions.changePage(PageTypes.search);
  vi.advanceTimersByTime(2000);
  onTestFinished(showPageLists());
  const getSessions = async () =>
    (await demo.requests(urls.getCameraList)).map(({ query }) => new URLSearchParams(query).get('s'));
  await expect.poll(getSessions).toEqual([server.sessionId]);
});
