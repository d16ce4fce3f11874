/*
 * Checks which rights `may` grants for cameras, audio devices and recorders, and what becomes of
 * them when a session ends or changes. Each test connects a recorder with chosen permission flags
 * or user groups, sends log-ins, log-outs or failures through the actions, and then asks `may` or
 * the lists built on it. All of that goes through stores that the tests share, so what a recorder
 * allows must be set on it before the log-in is announced.
 */
import { beforeEach, expect, test } from 'vitest';
import { connectRecorder, copyToCloud } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import { takeLogin } from '../../../api-v2/server/loginReply';
import ApplicationActions from '../../actions/ApplicationActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { Camera } from '../../types/Camera';
import { Permission, type PermissionFlag } from '../../types/Permission';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getServerKey } from '../../types/StoreUtils';
import CameraStore from '../CameraStore';
import PermissionsStore from '../PermissionsStore';
import { getPageableCameras } from './liveCameras';
import { may, type Right } from './may';

const { live, search } = Permission;
const { standard, digital } = KZWEB2.ptzTypes;

// The stores live as long as the module, so without this a test would still find the recorders and
// rights of the one before.
beforeEach(() => ApplicationActions.resetAllData());

/**
 * `filter` keeps this order and `toEqual` compares it, so the rights in each row below must be
 * listed in the same order.
 */
const ALL = [
  'watch',
  'listCameras',
  'listen',
  'steer',
  'talk',
  'saveLive',
  'push',
  'monitor',
  'search',
  'saveRecorded',
  'configure',
] satisfies Right[];

/** A camera that can be turned, unless told otherwise. */
function makeCamera(server: KZWEB2.Server, traits: Partial<KZWEB2.Camera> = {}) {
  // The traits are assigned last, so a row can replace the standard PTZ: `{ ptzType: digital }`
  // leaves `ptz` true and changes only the type.
  const source = new KZWEB2.Camera(server, 7);
  return new Camera(Object.assign(source, { ptz: true, ptzType: standard }, traits));
}

// Each row names all rights that its flags give, so one too many fails as well. Two rows show that
// steering depends on the camera: `live.base` is enough for a digital one, while a standard one
// needs `live.ptz`. With `isSearchOnly`, even `live.cameras` and `live.ptz` give nothing live.
test.each<{ flags: PermissionFlag[]; traits?: Partial<KZWEB2.Camera>; rights: Right[] }>([
  // Stored views are lists of their own: their cameras are watched without the list of all cameras.
  { flags: [live.views], rights: ['watch', 'listen'] },
  { flags: [live.cameras, live.saveImage], rights: ['watch', 'listCameras', 'listen', 'saveLive'] },
  { flags: [live.ptz], rights: ['watch', 'listen', 'steer'] },
  { flags: [live.base], traits: { ptzType: digital }, rights: ['watch', 'listen', 'steer'] },
  { flags: [search.saveImage], rights: ['search', 'saveRecorded'] },
  { flags: [live.cameras, live.ptz, search.base], traits: { isSearchOnly: true }, rights: ['search'] },
  { flags: [search.base], traits: { isSearchOnly: true, ptzType: digital }, rights: ['steer', 'search'] },
])('with the flags $flags, a camera that is $traits allows $rights', ({ flags, traits, rights }) => {
  const { server } = connectRecorder(...flags);
  const camera = makeCamera(server, traits);
  expect(ALL.filter((right) => may(right, camera))).toEqual(rights);
});

test('somebody may talk to what has a speaker, with a device that has a microphone', () => {
  const { audioDevice } = connectRecorder(live.twoWayAudio);
  // The pairs come as speaker and microphone: no and no, no and yes, yes and no, yes and yes. Only
  // the last may talk.
  const answers = [false, true].flatMap((supportsOutput) =>
    [false, true].map((canCapture) => {
      audioDevice.supportsOutput = supportsOutput;
      HostDeviceActions.audioCaptureSupported(canCapture);
      return may('talk', audioDevice);
    }),
  );
  expect(answers).toEqual([false, false, false, true]);
});

test('the settings of cameras are for power users', () => {
  const { server } = connectRecorder();
  // Both rounds have the same flag, `live.base`, so only the access level can make the difference.
  const answers = [KZWEB2.accessLevelType.liveAndSearch, KZWEB2.accessLevelType.powerUser].map((level) => {
    server.setUserGroup(new KZWEB2.UserGroup('', level, new KZWEB2.UserGroupPermissions([live.base])));
    ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
    return may('configure', server);
  });
  expect(answers).toEqual([false, true]);
});

test('also on a recorder without user groups, a power user may change the settings of cameras', () => {
  const { server } = connectRecorder();
  const { powerUser: accessLevel } = KZWEB2.accessLevelType;
  // This reply has an access level and two plain switches but no group, so the right to configure
  // must come from the level alone.
  takeLogin(
    server,
    { sessionId: '0x1f', user_permissions: { accessLevel, live: true, search: true } },
    'ann',
  );
  ServerActions.performLoginSuccess(server, ServerLoginTypes.explicit);
  expect(may('configure', server)).toBe(true);
});

test('a copy in the cloud can be searched before its recorder is logged in to, if that has allowed it', () => {
  // The copy is fetched while the recorder is still logged in to, and asked about after the
  // log-out. With `search.cameras` it can still be searched but not watched; with `live.cameras`
  // neither. If there were no copy, the answer would be undefined and the comparison would fail.
  const answers = [search.cameras, live.cameras].map((flag) => {
    const { server, camera } = connectRecorder(flag);
    copyToCloud(server);
    const copy = CameraStore.getCameraByKey(camera(1).key)?.children[0];
    ServerActions.performLogout(server, ServerLoginTypes.none);
    return copy && [may('search', copy), may('watch', copy)];
  });
  expect(answers).toEqual([
    [true, false],
    [false, false],
  ]);
});

test('whoever may not search a recorder gets none of the copies that the user before could search', () => {
  const { server, camera } = connectRecorder(search.cameras);
  copyToCloud(server);
  const copy = CameraStore.getCameraByKey(camera(1).key)?.children[0];
  if (!copy) throw new Error('There is no copy.');
  ServerActions.performLogout(server, ServerLoginTypes.none);
  // The next user gets a group without any search flag on the same recorder object. The copy is
  // held from before, so the refusal must come from the new rights and not from the copy being
  // gone.
  server.setUserGroup(new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions([live.base])));
  server.sessionId = '0x2';
  ServerActions.performLoginSuccess(server, ServerLoginTypes.explicit);
  expect(may('search', copy)).toBe(false);
});

test('nobody is offered the copies that the user before could search, however long their own log-in takes', () => {
  const { server, camera } = connectRecorder(search.cameras);
  copyToCloud(server);
  const countCopies = () => CameraStore.getCameraByKey(camera(1).key)?.children.length ?? 0;
  // Without this, the 0 below would prove nothing, as a camera that isn't listed counts as 0 too.
  expect(countCopies()).toBe(1);
  // No log-in follows: the copies must be gone while the next user's is still to come, from the
  // lists as well as from what is to be stored.
  ServerActions.changeUser([getServerKey(server)]);
  ServerActions.disconnectServer(server);
  expect([countCopies(), CameraStore.getCameras(), PermissionsStore.toStorageData().archives]).toEqual([
    0,
    [],
    [],
  ]);
});

test('the cameras of a recorder that falls silent stay in the list, whatever other recorders allow', () => {
  const { server } = connectRecorder(search.cameras);
  // Searching alone puts no camera on the live page, and silence must not change that. Only after
  // the log-in with `live.cameras` are there six, which then stay in the same order.
  expect(getPageableCameras()).toEqual([]);
  ServerActions.performKeepAliveError(server);
  expect(getPageableCameras()).toEqual([]);

  server.setUserGroup(
    new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions([live.base, live.cameras])),
  );
  ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
  const listed = getPageableCameras();
  expect(listed).toHaveLength(6);
  ServerActions.performKeepAliveError(server);
  expect(getPageableCameras()).toEqual(listed);
});

test('a recorder that is open to all tells with the next list what it allows by now', () => {
  const service = new KZWEB2.Service('http://gate.example');
  const list = (...flags: number[]) => {
    // Each call makes a new object with the same id, so the second list speaks of the same
    // recorder. `ask` goes on using the first object, and no log-in comes between: the list alone
    // turns watching into searching.
    const server = new KZWEB2.Server(service, 'Gate', '1', false);
    server.setPassthroughGroup(new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions(flags)));
    ServiceActions.fetchServersSuccess(service, [server]);
    return server;
  };
  const gate = list(live.base);
  ServerActions.performLoginSuccess(gate, ServerLoginTypes.none);
  const ask = () => [may('watch', gate), may('search', gate)];
  expect(ask()).toEqual([true, false]);
  list(search.base);
  expect(ask()).toEqual([false, true]);
});
