import { expect, test, vi } from 'vitest';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import type { DeviceConfig } from '../../api-v2/admin/DeviceConfig';
import { urls } from '../../api-v2/head/urls';
import { publish, subscribe } from '../core/bus';
import { loadSystem } from './loadSystem';
import { StateManager } from './StateManager';
import { followCameras, listsOf, readCamerasAgain } from './systemLists';
import { startDemoSystems } from './testing/startDemoSystems';

new StateManager();
followCameras();

test('cameras that somebody renames or removes are read again once, and stay the same objects', async () => {
  const { demo, first: system } = await startDemoSystems({ recorders: ['warehouse'] });
  const { server } = system;
  await loadSystem(system);
  const updated = vi.fn();
  subscribe('serverCamerasUpdated', updated);
  const listDevices = async () => {
    const [devices] = await resultsOf<[DeviceConfig[]]>((callback) =>
      server.configuration.getDevicesConfiguration(callback),
    );
    publish('deviceListRetrieved', devices, server);
    return devices;
  };
  const countReadings = async () => (await demo.requests(urls.getCameraList)).length;
  await listDevices();
  expect(await countReadings()).toBe(1);

  const [camera] = system.cameras;
  if (!camera) throw new Error('The warehouse has no cameras.');
  await answerOf((callback) => camera.setName(callback, 'A & B'));
  Object.assign(camera, { name: 'as before' });
  const [device] = await listDevices();
  await expect.poll(() => updated.mock.calls).toHaveLength(1);
  expect(system.cameras[0]).toBe(camera);
  expect(camera.name).toBe('A & B');

  // What a system lists for once without its cameras stays, also after the user has given one another name.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }); // so that no pause ends, after which it is asked again
  await demo.answer(urls.getCameraList, { body: { success: true, Cameras: [] } });
  const { cameras } = listsOf(system);
  const doubts: boolean[] = []; // of whoever hears of them, and mustn't take any for gone
  updated.mockImplementation(() => doubts.push(cameras.isDoubted()));
  for (const what of ['name', 'device'] as const) {
    readCamerasAgain(server, what);
    await expect.poll(() => doubts.splice(0)).toEqual([true]);
  }
  expect(system.cameras[0]).toBe(camera);
  expect(cameras.state).toBe('doubted');

  // Once the devices are whole again, so are the cameras: what was missing before counts for nothing later.
  await listsOf(system).devices.join(); // which the last reading has asked for as well
  publish('deviceListRetrieved', [], server);
  await expect.poll(() => doubts.splice(0)).toEqual([true]);
  await demo.answer(urls.getCameraList);
  await listDevices();
  await expect.poll(() => doubts).toEqual([false]);
  vi.useRealTimers();

  // One that the user has removed goes at once.
  const { id, name } = camera;
  await demo.answer(urls.getCameraList, { body: { success: true, Cameras: [{ id, name, disabled: 0 }] } });
  readCamerasAgain(server, 'device');
  await expect.poll(() => system.cameras).toEqual([camera]);

  // A list that goes on to name other cameras is no reason to ask for ever.
  const readings = await countReadings();
  await answerOf((callback) => device?.deleteDevice(callback));
  for (let times = 0; times < 3; times++) await listDevices();
  expect(await countReadings()).toBeLessThanOrEqual(readings + 1);
});
