import { expect, test } from 'vitest';
import { cameraIds } from '../../../../demo/site/depot/cameras';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls, DeviceConfig, DeviceTypeInfo, ResponseStatus, connectionProtocols } = KZWEB2;
const { none, http, preferHttps } = connectionProtocols;

const listDevices = async ({ configuration }: KZWEB2.Server) => {
  const [devices] = await resultsOf<[KZWEB2.DeviceConfig[]]>((callback) =>
    configuration.getDevicesConfiguration(callback),
  );
  return devices;
};

const listCameras = async (server: KZWEB2.Server) => {
  const [cameras] = await resultsOf<[KZWEB2.Camera[]]>((callback) => server.getCameras(callback));
  return cameras.map(({ id }) => `${id}`);
};

const findDevice = async (server: KZWEB2.Server, isMeant: (device: KZWEB2.DeviceConfig) => boolean) => {
  const device = (await listDevices(server)).find(isMeant);
  if (!device) throw new Error('There is no such device.');
  return device;
};

test('a new device connects, brings a camera, and takes it along when it is deleted', async () => {
  const { depot } = await startDepot();
  const before = await listCameras(depot);
  const wanted = Object.assign(new DeviceConfig(), { hostName: '10.20.0.200', type: 'Acme', enabled: true });

  await resultsOf((callback) => depot.configuration.addDevice(callback, wanted, 'acme-fogbank'));
  const isNew = ({ hostName }: KZWEB2.DeviceConfig) => hostName === wanted.hostName;
  expect(await findDevice(depot, isNew)).toMatchObject({ connectionStatus: false, cameraInfo: [] });
  await expect
    .poll(() => findDevice(depot, isNew))
    .toMatchObject({ connectionStatus: true, cameraInfo: [{ isPrimary: true }] });

  const device = await findDevice(depot, isNew);
  expect(await listCameras(depot)).toEqual([...before, device.cameraInfo[0]?.id]);
  await resultsOf((callback) => device.deleteDevice(callback));
  expect(await listCameras(depot)).toEqual(before);
});

test('a disabled device sends no video, and nobody notices at another web service', async () => {
  const [{ depot, fetchCamera }, other] = [await startDepot(), await startDepot()];
  const picture = (await fetchCamera('mainGate')).getFrame(320, 180, 5);
  expect((await fetch(picture)).ok).toBe(true);
  const isGate = ({ id }: KZWEB2.DeviceConfig) => id === cameraIds.mainGate;
  const device = await findDevice(depot, isGate);
  Object.assign(device, { enabled: false, hostName: '10.20.0.201' });

  await resultsOf((callback) => device.updateDevice(callback));

  const expected = { enabled: false, connectionStatus: false, hostName: '10.20.0.201', name: 'Main Gate' };
  expect(await findDevice(depot, isGate)).toMatchObject(expected);
  expect((await fetch(picture)).ok).toBe(false);
  expect(await findDevice(other.depot, isGate)).toMatchObject({ enabled: true, connectionStatus: true });
});

test('a password is sent when there is one, and an empty one is', async () => {
  const { demo, depot, sentTo } = await startDepot();
  await demo.answer(urls.devices, { body: { success: true } });
  const device = new DeviceConfig(7, 'Gate', 'gate.local', 80, 'Acme', '', '', '', 1, true, [], 'kim', depot);
  const { configuration } = depot;
  for (const password of [undefined, '']) {
    await resultsOf((callback) => configuration.addDevice(callback, device, password));
    await resultsOf((callback) => device.updateDevice(callback, password));
  }
  await resultsOf((callback) => device.deleteDevice(callback));

  const [added, updated] = [
    'POST s=2&host=gate.local&port=80&user=kim&enabled=true&deviceType=Acme&connectionProtocol=0',
    'PUT s=2&id=7&host=gate.local&port=80&user=kim&enabled=true&connectionProtocol=0',
  ];
  expect(await sentTo(urls.devices)).toEqual([
    added,
    updated,
    `${added}&password=`,
    `${updated}&password=`,
    'DELETE s=2&id=7',
  ]);
});

test('the types of devices come with what a new device usually has', async () => {
  const { demo, depot } = await startDepot();
  const ask = () => answerOf((callback) => depot.configuration.getDeviceTypes(callback));
  const [, types] = await ask();
  expect(types).toContainEqual(new DeviceTypeInfo('Multicast Receiver', '', '', 0, none, [none]));

  const dome = { name: 'Dome', defaultUser: 'root', defaultPassword: 'fog', defaultPort: 8080 };
  const protocols = { defaultConnectionProtocol: http, connectionProtocolOptions: [http, preferHttps] };
  await demo.answer(
    urls.deviceTypes,
    { body: { success: true, deviceTypes: [{ ...dome, ...protocols }, { name: 'Box' }] } },
    { body: { success: true } },
    { body: { success: false, errorText: 'Not permitted' } },
  );
  const [sent, usual] = [
    new DeviceTypeInfo('Dome', 'root', 'fog', 8080, http, [http, preferHttps]),
    new DeviceTypeInfo('Box', '', '', 0, none, [none]),
  ];
  expect(await ask()).toEqual([new ResponseStatus(true), [sent, usual]]);
  expect(await ask()).toEqual([new ResponseStatus(true), []]);
  expect(await ask()).toEqual([new ResponseStatus(false, 'Not permitted')]);
});
