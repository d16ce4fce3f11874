/*
 * Changes the devices of the test room over HTTP and watches what becomes of their cameras, in
 * open streams, in single pictures and in the lists. The first test switches a device off or
 * deletes it; the second follows how the password decides whether a device is connected.
 */
import { expect, test } from 'vitest';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { openStream } from '../testing/openStream';
import { startService } from '../testing/startService';

const s = '20';

/** The only camera of the test room that has digital PTZ. */
const ENLARGED = 16;

/**
 * A change sends all settings again, not just the new ones. The password is left out here, which
 * means that it stays as it is.
 */
const settings = { host: '10.40.0.115', port: '80', user: '', connectionProtocol: '1' };

test.each([
  { change: 'disabled', method: 'PUT', data: { ...settings, enabled: 'false' } },
  { change: 'deleted', method: 'DELETE', data: {} },
])('when its device is $change, all video of a camera ends', async ({ method, data }) => {
  const { service, ask, get } = await startService({ recorders: ['testRoom'] });
  // This makes a view of the camera with an id of its own, which can be streamed like a camera and
  // has to end with it.
  const { body } = await get('digitalPtz', { s, camera: ENLARGED, type: 'panorama' });
  const view = (body as { ptzId: number }).ptzId;
  const [own, enlarged] = await Promise.all([
    openStream(service, `s=${s}&camera=${ENLARGED}`),
    openStream(service, `s=${s}&camera=${view}`),
  ]);
  const other = await openStream(service, `s=${s}&camera=1`);

  await ask(urls.devices, { method, body: new URLSearchParams({ s, id: `${ENLARGED}`, ...data }) });

  await Promise.all([own.closed, enlarged.closed]);
  // The stream of a camera on another device still brings frames, so not simply everything was
  // closed.
  await other.next();
  expect((await get('video', { s, camera: ENLARGED })).status).not.toBe(200);
  expect((await get('video', { s, camera: view })).status).not.toBe(200);
  const cameras = JSON.stringify((await get('getCameraList', { s, showAll: 0 })).body);
  expect(cameras.includes(`"name":"Camera ${ENLARGED}"`)).toBe(false);
});

test('a device connects only with its own password, and keeps it where none is sent', async () => {
  const { service, ask, get } = await startService({ recorders: ['testRoom'] });
  const find = async (host: string) => {
    const { devices } = (await get('devices', { s })).body as {
      devices: { id: number; host: string; isConnected: boolean }[];
    };
    return devices.find((device) => device.host === host);
  };
  const send = (method: string, data: Record<string, string>) =>
    ask(urls.devices, {
      method,
      body: new URLSearchParams({ s, ...settings, enabled: 'true', ...data }),
    });

  await send('PUT', { id: '1', host: '10.40.0.200', port: '8080' });
  expect(await find('10.40.0.200')).toMatchObject({ isConnected: true });
  await send('PUT', { id: '1', host: '10.40.0.200', port: '8080', password: 'acme-fogbank' });
  expect(await find('10.40.0.200')).toMatchObject({ isConnected: false });
  // The second change lists the password alone, because host and port were sent again with the
  // values they already had.
  expect(service.changes()).toMatchObject([
    { recorder: 20, kind: 'device', id: '1', done: 'changed', fields: { host: '10.40.0.200', port: 8080 } },
    { fields: { password: 'acme-fogbank' } },
  ]);

  await send('POST', { host: '10.40.0.201', deviceType: 'Acme', password: 'fog' });
  await send('POST', { host: '10.40.0.202', deviceType: 'Acme', password: 'acme-fogbank' });
  // A new device is not connected at once, hence the polling. The one with the wrong password was
  // added earlier, so by now its `false` does not just mean that it is too soon.
  await expect.poll(() => find('10.40.0.202')).toMatchObject({ isConnected: true });
  expect(await find('10.40.0.201')).toMatchObject({ isConnected: false });
});
