import { expect, test } from 'vitest';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { openStream } from '../testing/openStream';
import { startService } from '../testing/startService';

const s = '20';

/** The only camera of the test room that has digital PTZ. */
const ENLARGED = 16;

const settings = { host: '10.40.0.115', port: '80', user: '', connectionProtocol: '1' };

test.each([
  { change: 'disabled', method: 'PUT', data: { ...settings, enabled: 'false' } },
  { change: 'deleted', method: 'DELETE', data: {} },
])('when its device is $change, all video of a camera ends', async ({ method, data }) => {
  const { service, ask, get } = await startService({ recorders: ['testRoom'] });
  const { body } = await get('digitalPtz', { s, camera: ENLARGED, type: 'panorama' });
  const view = (body as { ptzId: number }).ptzId;
  const [own, enlarged] = await Promise.all([
    openStream(service, `s=${s}&camera=${ENLARGED}`),
    openStream(service, `s=${s}&camera=${view}`),
  ]);
  const other = await openStream(service, `s=${s}&camera=1`);

  await ask(urls.devices, { method, body: new URLSearchParams({ s, id: `${ENLARGED}`, ...data }) });

  await Promise.all([own.closed, enlarged.closed]);
  await other.next();
  expect((await get('video', { s, camera: ENLARGED })).status).not.toBe(200);
  expect((await get('video', { s, camera: view })).status).not.toBe(200);
  const cameras = JSON.stringify((await get('getCameraList', { s })).body);
  expect(cameras.includes(`"name":"Camera ${ENLARGED}"`)).toBe(false);
});
