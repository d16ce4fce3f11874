import { createCanvas, loadImage } from '@napi-rs/canvas';
import { expect, test, vi } from 'vitest';
import { cameraIds } from '../site/depot/cameras';
import { startService } from '../testing/startService';

/** A view of the reception, 1280 × 720, in a session of its own. */
async function startView() {
  const service = await startService();
  const s = await service.logIn(2, 'admin', 'harbour');
  const { body } = await service.get('digitalPtz', { s, camera: cameraIds.reception, type: 'normal' });
  return { ...service, s, ptz: (body as { ptzId: number }).ptzId };
}

/** The pixels of an area of 320 × 150: above the caption, in a picture of 320 × 180. */
async function pixelsOf(jpeg: Buffer, left = 0, top = 0): Promise<Uint8ClampedArray> {
  const context = createCanvas(320, 150).getContext('2d');
  context.drawImage(await loadImage(jpeg), -left, -top);
  return context.getImageData(0, 0, 320, 150).data;
}

const meanDifference = (one: Uint8ClampedArray, other: Uint8ClampedArray) =>
  one.reduce((sum, value, index) => sum + Math.abs(value - (other[index] ?? 0)), 0) / one.length;

test('a view shows its rectangle of the picture', async () => {
  const { get, post, s, ptz } = await startView();
  await post('digitalPtz', { s, ptz, x: 600, y: 300, w: 320, h: 180 });
  const asked = { s, time: new Date(Date.now() - 60_000).toISOString(), format: 'transcodedJpeg', q: 10 };
  const whole = await get('searchSnapshot', { ...asked, camera: cameraIds.reception });
  const part = await pixelsOf((await get('searchSnapshot', { ...asked, camera: ptz, w: 320, h: 180 })).bytes);
  expect(meanDifference(part, await pixelsOf(whole.bytes, 600, 300))).toBeLessThan(2);
  expect(meanDifference(part, await pixelsOf(whole.bytes))).toBeGreaterThan(2);
});

test.each([
  { dir: 'downRight', from: { x: 100, y: 100, w: 500, h: 250 }, to: [120, 110, 500, 250] },
  { dir: 'zoomIn', from: { x: 100, y: 100, w: 500, h: 250 }, to: [110, 105, 480, 240] },
  { dir: 'zoomOut', from: { x: 0, y: 0, w: 500, h: 250 }, to: [0, 0, 520, 260] },
  { dir: 'zoomOut', from: { x: 780, y: 470, w: 500, h: 250 }, to: [760, 460, 520, 260] },
  { dir: 'zoomIn', from: { x: 100, y: 100, w: 1, h: 1 }, to: [100, 100, 128, 72] },
  { dir: 'up', from: { x: -5, y: 0, w: 9999, h: 9999 }, to: [0, 0, 1280, 720] },
])('a step $dir at full speed leads from $from to $to', async ({ dir, from, to: [x, y, width, height] }) => {
  const { get, post, s, ptz } = await startView();
  await post('digitalPtz', { s, ptz, ...from });
  await post('ptz', { s, camera: ptz, zpeed: 100, tspeed: 100, pspeed: 100 });
  await post('ptz', { s, camera: ptz, dir });
  expect((await get('digitalPtz', { s, ptz })).body).toEqual({ success: true, x, y, width, height });
});

test('a view has transcoded pictures, for its own session, until it is deleted', async () => {
  const { get, post, s, ptz } = await startView();
  const statusOf = async (data: Record<string, string> = {}) =>
    (await get('video', { s, camera: ptz, format: 'transcodedJpeg', w: 160, h: 90, ...data })).status;
  expect([await statusOf(), await statusOf({ format: 'jpeg' }), await statusOf({ s: '2' })]).toEqual([
    200, 400, 404,
  ]);
  await post('digitalPtz', { s, ptz, action: 'delete' });
  expect(await statusOf()).toBe(404);
});

const { yard } = cameraIds;
const HOME = { pan: 0, tilt: 0, zoom: 1, isMoving: false };

/** The depot with one picture of a mechanical camera at a time, in a size that is drawn fast. */
async function startYard() {
  const asked = await startService();
  const { service, get, post } = asked;
  const { body: key } = await get('resourceKey');
  const order = async (command: Record<string, string | number>, camera: number = yard) =>
    (await post('ptz', { s: 2, camera, key: `${key}`.replace('key=', ''), ...command })).body;
  const position = (camera: number = yard) => service.getPtzPosition(2, camera);
  return { ...asked, order, position };
}

test.each([
  { dir: 'left', way: { pan: -1, tilt: 0, zoom: 0 } },
  { dir: 'upRight', way: { pan: 1, tilt: 1, zoom: 0 } },
  { dir: 'down', way: { pan: 0, tilt: -1, zoom: 0 } },
  { dir: 'zoomIn', way: { pan: 0, tilt: 0, zoom: 1 } },
])('a mechanical camera goes $dir until it is told to stop, and stays there', async ({ dir, way }) => {
  const { order, position } = await startYard();
  expect(position()).toEqual(HOME);
  await order({ dir });
  await vi.waitFor(() => expect(position()).not.toMatchObject({ pan: 0, tilt: 0, zoom: 1 }));
  expect(position().isMoving).toBe(true);
  await order({ dir: 'none' });
  const { isMoving, pan, tilt, zoom } = position();
  expect({ pan: Math.sign(pan), tilt: Math.sign(tilt), zoom: Math.sign(zoom - 1) }).toEqual(way);
  expect(isMoving).toBe(false);
  await order({ pspeed: 90, tspeed: 90, zpeed: 90 });
  expect(position()).toEqual({ isMoving, pan, tilt, zoom });
});
