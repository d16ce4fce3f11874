/*
 * Checks that what is changed through the steering of a service shows in what clients get: items
 * renamed, copied and deleted, video that ends, recorders that go and come back, and keys that a
 * restart makes void. Every test starts a service of its own, changes it through `service` and
 * looks at it through requests, log-ins or streams. The steps inside a test build on each other,
 * so their order matters.
 */
import { expect, test } from 'vitest';
import { openStream } from '../testing/openStream';
import { startService } from '../testing/startService';
import { cameraIds } from './depot/cameras';
import { deviceIds } from './depot/securityDevices';

// Each row has a list, the path whose reply shows it, and a name that must occur there exactly
// once at the start. Sensors also need `device`, which replaces the empty one in the request.
test.each([
  { list: 'cameras', path: 'getCameraList', name: 'Main Gate' },
  { list: 'audioDevices', path: 'audio', name: 'Yard Microphone' },
  { list: 'triggers', path: 'trigger', name: 'Siren' },
  { list: 'views', path: 'getViewList', name: 'Hall' },
  { list: 'tours', path: 'tours', name: 'Night Round' },
  { list: 'maps', path: 'map', name: 'Roof Level' },
  { list: 'groups', path: 'groups', name: 'Office' },
  { list: 'profiles', path: 'eventMonitoring', name: 'Night Watch' },
  { list: 'securityDevices', path: 'securityIntegrationDevices', name: 'Yard Gates' },
  {
    list: 'sensors',
    path: 'securityIntegrationsDeviceSensors',
    name: 'Main Gate',
    device: deviceIds.yardGates,
  },
] as const)(
  'of the $list, one is renamed, one is added and one deleted',
  async ({ list, path, name, ...rest }) => {
    const { service, get } = await startService();
    const countNamed = async () => {
      const text = JSON.stringify((await get(path, { s: 2, device: '', ...rest })).body);
      // Splitting gives one part more than there are matches, so two parts mean one item. The
      // closing quote in the pattern keeps longer names from being counted.
      return [name, 'Renamed', 'Added'].map((wanted) => text.split(`"name":"${wanted}"`).length - 1);
    };
    expect(await countNamed()).toEqual([1, 0, 0]);
    service.changeItem(2, list, name, { name: 'Renamed' });
    // Copies the item by its new name, so this has to come after the renaming and before the
    // deletion.
    service.addItem(2, list, 'Added', 'Renamed');
    expect(await countNamed()).toEqual([0, 1, 1]);
    service.deleteItem(2, list, 'Renamed');
    expect(await countNamed()).toEqual([0, 0, 1]);
  },
);

test('the video of a deleted camera ends, and that of the others goes on', async () => {
  const { service } = await startService();
  const [gone, left] = await Promise.all(
    [cameraIds.mainGate, cameraIds.yard].map((id) => openStream(service, `s=2;camera=${id};stream=a`)),
  );
  service.deleteItem(2, 'cameras', 'Main Gate');
  // The other stream is read only once this one has closed, which is after the deletion.
  await gone?.closed;
  await left?.take(20);
});

test('a recorder that is removed refuses whoever uses it, until it is back with what was changed there', async () => {
  const { service, get, logIn } = await startService({ recorders: ['depot', 'northGate'] });
  const list = async () => {
    const { body } = await get('getServerList', { output: 'json' });
    return (body as { list: { name: string }[] }).list.map(({ name }) => name);
  };
  // Kept through the whole test, to see that this session stays refused even when its recorder is
  // back.
  const session = await logIn(1, 'operator', 'pä ss&1');
  const isRefused = async (s: string | number) =>
    !((await get('getCameraList', { s })).body as { success: boolean }).success;

  service.renameRecorder(1, 'South Gate');
  expect([await isRefused(session), await list()]).toEqual([false, ['Harbour Depot', 'South Gate']]);
  service.removeRecorder(1);
  expect([await isRefused(session), await isRefused(2), await list()]).toEqual([
    true,
    false,
    ['Harbour Depot'],
  ]);
  // The first call brings back id 1, still with its new name. The second finds 1 taken, and so
  // gets 101 and a name with a number.
  expect([service.addRecorder('northGate'), service.addRecorder('northGate')]).toEqual([1, 101]);
  expect([await isRefused(session), await list()]).toEqual([
    true,
    ['Harbour Depot', 'South Gate', 'North Gate 2'],
  ]);
  await logIn(1, 'operator', 'pä ss&1');
  // One and not two: the session from before the removal doesn't count any more.
  expect(service.openSessions(1)).toBe(1);
});

test('the key of before a restart opens nothing any more', async () => {
  const { service, get } = await startService();
  const readKey = async () => ((await get('resourceKey', { output: 'json' })).body as { key: string }).key;
  // Whoever is admitted finds the list in the reply. Everything but the key stays the same, so
  // that the key alone decides.
  const isAdmitted = async (key: string) =>
    (await get('getCameraList', { s: 2, key, callback: 'read' })).bytes.includes('Cameras');
  const earlier = await readKey();
  expect(await isAdmitted(earlier)).toBe(true);
  service.endSessions();
  expect([await isAdmitted(earlier), await isAdmitted(await readKey())]).toEqual([false, true]);
});
