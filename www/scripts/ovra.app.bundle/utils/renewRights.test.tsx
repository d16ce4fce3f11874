/*
 * These tests check when a refused right leads to a new log-in, and when it must not. Two of them
 * begin with a recorder whose rights were emptied on the client's side only, so that a real log-in
 * brings them back. They then tap, or let time pass, and compare the log-ins among the requests
 * taken from the test site.
 */
import { expect, test, vi } from 'vitest';
import { calmDown, connectSite } from '../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../test/browser/knownRecorders';
import { LOGIN, logInsOf } from '../../../../test/browser/lostConnections';
import { render } from '../../../../test/browser/render';
import {
  LiveUserPermissions,
  Camera as RecorderCamera,
  SearchUserPermissions,
  UserPermissions,
} from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import ServerActions from '../actions/ServerActions';
import StartupActions from '../actions/StartupActions';
import { PageTypes } from '../libs/PageTypes';
import { RightsPoll } from '../monitors/RightsPoll';
import { may } from '../stores/aggregators/may';
import CameraStore from '../stores/CameraStore';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import { permits } from './permits';
import { showCameraOnLive } from './showOnLive';

/** The recorder grants everything by now, but didn't when the user has logged in. */
async function connectRefused() {
  const site = await connectSite();
  const server = serverNamed('North Gate');
  const [camera] = CameraStore.getCameras();
  if (!camera) throw new Error('A camera was expected.');
  PanelActions.setCamera({ id: 'live', slot: 0, camera });
  // The access level is carried over, so that nothing but the live and search permissions differs
  // from before.
  const { accessLevel } = server.userPermissions ?? {};
  server.setUserGroup(
    new UserPermissions(new LiveUserPermissions(), new SearchUserPermissions(), undefined, accessLevel),
  );
  // Announces the emptied rights as if a log-in had brought them, without sending a request that
  // the tests would count.
  ServerActions.performLoginSuccess(server, ServerLoginTypes.explicit);
  expect(may('watch', camera)).toBe(false);
  return { ...site, camera };
}

test('a camera that may be watched again opens at the second tap, and further taps bring no further log-ins', async () => {
  const { camera, takeRequests } = await connectRefused();
  // The taps follow each other without an await, so no answer can arrive between them and grant
  // the right early.
  for (let taps = 0; taps < 3; taps++) showCameraOnLive(camera);
  await expect.poll(() => may('watch', camera)).toBe(true);
  await calmDown();
  expect(logInsOf(await takeRequests())).toEqual([LOGIN]);
});

test('what no right would change brings no log-in', async () => {
  const { takeRequests } = await connectSite();
  const [camera] = CameraStore.getCameras();
  if (!(camera?.source instanceof RecorderCamera)) throw new Error('A camera was expected.');
  // The refusal now lies with the camera, while the recorder still grants the right. `renewRights`
  // asks for a log-in only where the recorder itself refuses.
  camera.source.isSearchOnly = true;
  expect(permits('watch', [camera])).toBe(false);
  await calmDown();
  expect(logInsOf(await takeRequests())).toEqual([]);
});

test('a live panel that may be watched again does so within ten minutes, though nobody touches the screen, and a search is left in peace', async () => {
  const { camera, takeRequests } = await connectRefused();
  StartupActions.completeStartup();
  // The search page comes first: ten minutes there must pass without a log-in, though the live
  // panel still holds the refused camera.
  ApplicationActions.changePage(PageTypes.search);
  render(<RightsPoll />);
  await calmDown();
  vi.advanceTimersByTime(600_000);
  await calmDown();
  expect(logInsOf(await takeRequests())).toEqual([]);
  ApplicationActions.changePage(PageTypes.live);
  vi.advanceTimersByTime(600_000);
  // Polled, since the new rights arrive with the answer to a log-in and not when the timer fires.
  await expect.poll(() => may('watch', camera)).toBe(true);
});
