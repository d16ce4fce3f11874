/*
 * Tests what the archive store remembers of each recorder's targets, and when it forgets them.
 * Three recorders are told the same kind of target, then an event happens, and the passwords still
 * to be found show whose targets are left. A second test goes through storage, restarts and a
 * backup, where passwords are kept apart from the plain document.
 */
import { afterEach, expect, test } from 'vitest';
import { startInstallation } from '../../../../test/browser/installation';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ArchiveActions from '../actions/ArchiveActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { ArchiveCamera } from '../types/ArchiveCamera';
import { fromTarget } from '../types/ArchiveTarget';
import { getServerKey } from '../types/StoreUtils';
import ArchiveStore from './ArchiveStore';

// The store is shared by all tests here, so targets of one must not reach the next.
afterEach(() => ApplicationActions.resetAllData());

const createServer = (slug: string, id: string) => {
  const service = Object.assign(new KZWEB2.Service('https://gate.example'), { slug });
  return Object.assign(new KZWEB2.Server(service, 'Gate', id), { macAddress: '00-1A' });
};
/**
 * Gate and yard belong to the same service, dock to another. Id 1 begins 12 and k3 begins k31, so
 * forgetting by a mere beginning of the key would take too much and be noticed.
 */
const [gate, yard, dock] = [createServer('k3', '1'), createServer('k3', '12'), createServer('k31', '1')];

const account = new KZWEB2.ArchiveSearchConfig(true, 'https://cloud.example', 'ann', 'sesame');
const tell = (server: KZWEB2.Server, ...ids: number[]) =>
  ArchiveActions.fetchArchiveTargetsSuccess(
    server,
    ids.map((id) => fromTarget(new KZWEB2.ArchiveTarget(server, id, true, 6, undefined, account))),
  );

/** The target of a copy that lies on the one with this id. */
const find = (server: KZWEB2.Server, id = 1) => {
  const copy = ArchiveCamera.fromCamera(new KZWEB2.Camera(server, 5), { id });
  return copy && ArchiveStore.getTargetForArchiveCamera(copy);
};
/**
 * In the order gate, yard, dock; a target that is gone reads as empty text.
 */
const known = () => [gate, yard, dock].map((server) => find(server)?.config.search.password ?? '');

// A case without "left" expects all three to stay. When gate tells of target 2 alone, its list is
// replaced, so target 1 is no longer found.
test.each([
  { what: 'the recorder tells of others', act: () => tell(gate, 2), left: ['', 'sesame', 'sesame'] },
  { what: 'the recorder has none any more', act: () => tell(gate), left: ['', 'sesame', 'sesame'] },
  { what: 'they could not be fetched', act: () => ArchiveActions.fetchArchiveTargetsError(gate) },
  { what: 'the recorder is switched off', act: () => ServerActions.disableServer(gate) },
  { what: 'the web service is switched off', act: () => ServiceActions.disableService(gate.service) },
  {
    what: 'somebody else is going to log in',
    act: () => ServerActions.changeUser([getServerKey(gate)]),
    left: ['', 'sesame', 'sesame'],
  },
  {
    what: 'the web service is deleted',
    act: () => ServiceActions.deleteService(gate.service),
    left: ['', '', 'sesame'],
  },
  { what: 'a backup without them comes', act: () => ApplicationActions.applyRestoreData({ settings: {} }) },
  {
    what: 'a backup without log-ins comes',
    act: () => ApplicationActions.applyRestoreData({ archive: ArchiveStore.toExportData() }),
  },
  { what: 'all data is reset', act: () => ApplicationActions.resetAllData(), left: ['', '', ''] },
])('when $what, only what has gone is forgotten', ({ act, left = ['sesame', 'sesame', 'sesame'] }) => {
  for (const server of [gate, yard, dock]) tell(server, 1);
  act();
  expect(known()).toEqual(left);
});

test('the targets outlive a run, and the password lies in the vault alone', async () => {
  const { restart } = await startInstallation();
  const plain = {
    id: 1,
    serverKey: getServerKey(gate),
    type: 6,
    enabled: true,
    config: { search: { ...account } },
  };
  // Entries lacking an id or a server key, or being null, must not keep the sound one from
  // loading. The last has both but no config, and is expected back with an empty log-in.
  const damaged = [
    { id: 3 },
    null,
    { serverKey: getServerKey(gate) },
    { id: 2, serverKey: getServerKey(gate) },
  ];
  // The first restart reads a document with the password in plain text. The second reads what the
  // application itself has written since.
  await restart(() => localStorage.setItem('archive', JSON.stringify({ targets: [...damaged, plain] })));
  await restart();

  expect(localStorage.getItem('archive')).not.toContain('sesame');
  expect(find(gate)).toEqual(plain);
  expect(find(gate, 2)?.config.search).toEqual({ ...new KZWEB2.ArchiveSearchConfig() });

  const backup = ArchiveStore.toExportData(true);
  // Empties the store first, so that what is found afterwards can only come from the backup.
  ApplicationActions.resetAllData();
  ApplicationActions.applyRestoreData({ archive: backup });
  expect(known()).toEqual(['sesame', '', '']);
});
