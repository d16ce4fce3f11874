/*
 * Drives the permissions store with the actions it listens to, then reads back what the
 * application, single recorders and cloud archives allow. The store is one shared instance, so it
 * is reset before each test. Most tests first log recorders in and, where archives matter, report
 * their targets, and only then run the action in question. Results are read from the merged
 * application permissions, from the entry under a recorder's key, or from the data that would be
 * stored.
 */
import { beforeEach, expect, test } from 'vitest';
import { nextAction } from '../../../../test/browser/nextAction';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ArchiveActions from '../actions/ArchiveActions';
import PermissionsActions from '../actions/PermissionsActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { type ArchiveTarget, ArchiveTargetType } from '../types/ArchiveTarget';
import { Permission } from '../types/Permission';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import { getServerKey } from '../types/StoreUtils';
import PermissionsStore from './PermissionsStore';
import './ServerStore'; // where a log-out ends the session

const { live, search } = Permission;
const { none, explicit } = ServerLoginTypes;

const service = new KZWEB2.Service('http://gate.example');
// The slug and a recorder's id make up its key: id 2 is found under 'k3/2/'.
service.slug = 'k3';

/** A recorder with a session that allows live video and searching, or one of the two. */
function createRecorder(id: string, flags: readonly number[] = [live.base, search.base]): KZWEB2.Server {
  const server = new KZWEB2.Server(service, 'Recorder', id, true, `session ${id}`);
  server.setUserGroup(new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions(flags)));
  return server;
}

/**
 * `enabled` switches only the search of the target. The target itself stays enabled, so a row with
 * false shows that the store goes by `config.search.enabled`.
 */
const target = (type: ArchiveTarget['type'], enabled = true): ArchiveTarget => ({
  id: 1,
  serverKey: '',
  type,
  enabled: true,
  config: { search: { enabled, address: '', username: '', password: '' } },
});
const cloud = target(ArchiveTargetType.cloud);

const [gate, depot] = [createRecorder('1'), createRecorder('2')];

/**
 * In the order of merging, which `toEqual` checks too: archives come first, then recorders.
 */
const allowed = () => PermissionsStore.getAppPermissions().getPermissions();

beforeEach(() => ApplicationActions.resetAllData());

test('the application allows what any recorder does', () => {
  ServerActions.performLoginSuccess(createRecorder('1', [live.base]), explicit);
  ServerActions.performLoginSuccess(createRecorder('2', [search.base]), explicit);
  expect(allowed()).toEqual([live.base, search.base]);
  expect(PermissionsStore.getServerPermissions('k3/2/')?.getPermissions()).toEqual([search.base]);
  expect(PermissionsStore.getServerPermissions('k3/3/')).toBeUndefined();
});

test('a recorder that falls silent keeps its permissions, and one that was logged out has none', () => {
  const server = createRecorder('1');
  ServerActions.performLoginSuccess(server, explicit);
  // The store doesn't listen to keep-alives, so neither this failure nor the late success below
  // touches its entries. Only a log-in adds one.
  ServerActions.performKeepAliveError(server);
  expect(allowed()).toEqual([live.base, search.base]);

  ServerActions.performLogout(server, none);
  ServerActions.performKeepAliveSuccess(server); // comes too late
  expect(allowed()).toEqual([]);
});

test('a recorder that is open to all has its rights again after it was off', async () => {
  const server = new KZWEB2.Server(service, 'Recorder', '1', false);
  server.setPassthroughGroup(new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions([live.base])));
  ServerActions.performLogout(server, none);
  // Has to wait before the log-in starts, or the success could pass unnoticed.
  const loggedIn = nextAction(ServerActions.performLoginSuccess);
  ServerActions.performLogin(server, none);
  await loggedIn;
  expect(allowed()).toEqual([live.base]);
});

// One searchable cloud target is enough, whatever stands beside it. Of the flags live.base and
// search.base, an archive keeps only search.base, as it takes over nothing but search permissions.
test.each([
  { targets: [target(ArchiveTargetType.smb), cloud], archive: [search.base] },
  { targets: [target(ArchiveTargetType.cloud_drive_2)], archive: [search.base] },
  { targets: [target(ArchiveTargetType.cloud, false)], archive: [] },
  { targets: [target(ArchiveTargetType.aws_s3)], archive: [] },
  { targets: [], archive: [] },
])('with the archives $targets, a recorder that was left allows $archive', ({ targets, archive }) => {
  const server = createRecorder('1');
  // Gives every row an archive to begin with, so that the rows expecting none prove that the
  // second list removes it.
  ArchiveActions.fetchArchiveTargetsSuccess(server, [cloud]);
  ServerActions.performLoginSuccess(server, explicit);
  ArchiveActions.fetchArchiveTargetsSuccess(server, targets);
  ServerActions.performLogout(server, none);
  expect(allowed()).toEqual(archive);
});

const enabledServices = [service];
/**
 * Neither 'x' nor 99 is a known flag, so reading this leaves search.cameras alone. The key belongs
 * to neither gate nor depot.
 */
const archives = [{ serverKey: 'k9/1/', permissions: [search.cameras, 'x', 99] }];

test.each([
  { event: 'a log-out', act: () => ServerActions.performLogout(gate, none), sets: [depot], kept: 2 },
  {
    event: 'a failed log-out',
    act: () => ServerActions.performLogoutError(gate),
    sets: [gate, depot],
    kept: 2,
  },
  { event: 'a restart', act: () => ServerActions.resetInstanceData(gate), sets: [depot], kept: 2 },
  {
    event: 'a list that lacks one',
    // Gate loses its archive but keeps its permissions, which hold until a log-out or the next
    // log-in.
    act: () => ServiceActions.fetchServersSuccess(service, [depot]),
    sets: [gate, depot],
    kept: 1,
  },
  { event: 'a disabled web service', act: () => ServiceActions.disableService(service), sets: [], kept: 2 },
  {
    event: 'an edited web service',
    act: () => ServiceActions.setUserData({ service, userData: {} }),
    sets: [],
    kept: 2,
  },
  { event: 'a deleted web service', act: () => ServiceActions.deleteService(service), sets: [], kept: 0 },
  {
    event: 'a new connection',
    act: () => ApplicationActions.resetConnection({ enabledServices }),
    sets: [],
    kept: 2,
  },
  {
    event: 'a backup without permissions',
    act: () => ApplicationActions.applyRestoreData({}),
    sets: [],
    kept: 2,
  },
  {
    event: 'a backup',
    // Restored archives replace the two that were there, hence 1 and not 3.
    act: () => ApplicationActions.applyRestoreData({ permissions: { archives } }),
    sets: [],
    kept: 1,
  },
  {
    event: 'an empty document',
    // Without an `archives` array the store stays unchanged, whereas a backup without one still
    // clears what the recorders allow.
    act: () => PermissionsActions.loadStorageData({}),
    sets: [gate, depot],
    kept: 2,
  },
])('$event leaves the permissions of $sets.length recorders and $kept archives', ({ act, sets, kept }) => {
  // Each row starts from two recorders with permissions and two archives.
  for (const server of [gate, depot]) {
    ServerActions.performLoginSuccess(server, explicit);
    ArchiveActions.fetchArchiveTargetsSuccess(server, [cloud]);
  }
  act();
  const held = [gate, depot].filter((server) => PermissionsStore.getServerPermissions(getServerKey(server)));
  expect(held).toEqual(sets);
  expect(PermissionsStore.toStorageData().archives).toHaveLength(kept);
});

test('what an archive allows outlives a run, and only that', () => {
  PermissionsActions.loadStorageData({ archives });
  ServerActions.performLoginSuccess(createRecorder('1'), explicit);
  // The stored archive adds search.cameras to the two flags of the recorder. Those two come from a
  // log-in and are missing from the stored data below.
  expect(allowed()).toEqual([search.cameras, live.base, search.base]);
  const stored = { archives: [{ serverKey: 'k9/1/', permissions: [search.cameras] }] };
  expect(PermissionsStore.toStorageData()).toEqual(stored);
});
