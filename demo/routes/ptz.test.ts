/*
 * Tests digital views and a mechanical camera through the HTTP routes and the live stream, and
 * compares pixels where an answer alone would prove too little. Most tests log in to the depot,
 * make a view or steer the yard camera, and then look at pictures or at the state that the service
 * reports. Movement, closing sockets and streamed pictures take time, so those expectations are
 * polled.
 */
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { cameraIds } from '../site/depot/cameras';
import { openStream } from '../testing/openStream';
import { pixelsOf } from '../testing/pixelsOf';
import { startService } from '../testing/startService';

const { canteen, reception, yard } = cameraIds;

/** The depot, and somebody who has logged in there. */
async function startSession() {
  const service = await startService();
  return { ...service, s: await service.logIn(2, 'admin', 'harbour') };
}

type Session = Awaited<ReturnType<typeof startSession>>;

/**
 * The id that comes back can be used wherever a camera id is expected, as the tests below do with
 * video, ptz and searchSnapshot.
 */
async function makeView({ get, s }: Session, camera: number, type: string): Promise<number> {
  const { body } = await get('digitalPtz', { s, camera, type });
  return (body as { ptzId: number }).ptzId;
}

/** A view of the reception, 1280 × 720, in a session of its own. */
async function startView() {
  const session = await startSession();
  return { ...session, ptz: await makeView(session, reception, 'normal') };
}

/** The pixels of an area of 320 × 150: above the caption, in a picture of 320 × 180. */
async function areaOf(jpeg: Buffer, left = 0, top = 0): Promise<Uint8ClampedArray> {
  // The canvas cuts off all that lies beyond it, so drawing the picture shifted by left and top
  // leaves the wanted area.
  const context = createCanvas(320, 150).getContext('2d');
  context.drawImage(await loadImage(jpeg), -left, -top);
  return context.getImageData(0, 0, 320, 150).data;
}

/**
 * The mean runs over all four channels, on a scale of 0 to 255. Alpha is equal in opaque pictures
 * and adds nothing, so a difference of 4 in each colour gives a mean of 3.
 */
const meanDifference = (one: Uint8ClampedArray, other: Uint8ClampedArray) =>
  one.reduce((sum, value, index) => sum + Math.abs(value - (other[index] ?? 0)), 0) / one.length;

test('a view shows its rectangle of the picture', async () => {
  const { get, post, s, ptz } = await startView();
  await post('digitalPtz', { s, ptz, x: 600, y: 300, w: 320, h: 180 });
  // Both pictures are asked for at the same moment in the past, so that only the rectangle can
  // tell them apart.
  const asked = { s, time: new Date(Date.now() - 60_000).toISOString(), format: 'transcodedJpeg', q: 10 };
  const whole = await get('searchSnapshot', { ...asked, camera: reception });
  // The view is 320 × 180 and is asked for at that size, so its pixels lie one to one on those of
  // the whole picture and no scaling blurs the comparison.
  const part = await areaOf((await get('searchSnapshot', { ...asked, camera: ptz, w: 320, h: 180 })).bytes);
  expect(meanDifference(part, await areaOf(whole.bytes, 600, 300))).toBeLessThan(2);
  // The counter-check: the top left corner must differ, or the bound of 2 would prove nothing.
  expect(meanDifference(part, await areaOf(whole.bytes))).toBeGreaterThan(2);
});

// A full step is 4 % of the view: 20 of 500 across and 10 of 250 down. Zooming keeps the centre,
// so 500 wide becomes 480 and x moves from 100 to 110. At an edge the view is pushed back inside:
// 520 wide ends at 1280 only if x is 760. The last two rows show the limits, 128 × 72 and the
// whole picture.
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
  // Speeds are sent ahead in a request of their own; the view remembers them for the step that
  // follows.
  await post('ptz', { s, camera: ptz, zpeed: 100, tspeed: 100, pspeed: 100 });
  await post('ptz', { s, camera: ptz, dir });
  expect((await get('digitalPtz', { s, ptz })).body).toEqual({ success: true, x, y, width, height });
});

test('a view has transcoded pictures, for its own session, until it is deleted', async () => {
  const { service, get, post, s, ptz } = await startView();
  const statusOf = async (data: Record<string, string> = {}) =>
    (await get('video', { s, camera: ptz, format: 'transcodedJpeg', w: 160, h: 90, ...data })).status;
  // The same view is refused as plain jpeg with 400, and is unknown with 404 to a request that
  // names the recorder instead of the session.
  expect([await statusOf(), await statusOf({ format: 'jpeg' }), await statusOf({ s: '2' })]).toEqual([
    200, 400, 404,
  ]);
  // The second delete finds nothing left to delete and must say so.
  for (const success of [true, false]) {
    expect((await post('digitalPtz', { s, ptz, action: 'delete' })).body).toMatchObject({ success });
  }
  expect(await statusOf()).toBe(404);
  // Two entries are expected, as many as there were delete requests, although the second did not
  // succeed.
  const deletedAt = [expect.any(Number), expect.any(Number)];
  expect(service.madeViews(2)).toMatchObject([{ id: ptz, camera: reception, kind: 'normal', deletedAt }]);
});

// Pictures are asked for in a square of 640 × 640, so the size that comes back shows the view's
// own shape: 16 to 9, or 5 to 1 for the panorama.
test.each([
  { type: 'dewarp', width: 640, height: 360 },
  { type: 'panorama', width: 640, height: 128 },
  { type: 'dualView', width: 640, height: 360 },
])('the view $type has a shape of its own and finds its presets', async ({ type, ...size }) => {
  const session = await startSession();
  const { get, post, s } = session;
  const camera = await makeView(session, canteen, type);
  const look = async () =>
    pixelsOf((await get('video', { s, camera, format: 'transcodedJpeg', w: 640, h: 640 })).bytes);
  /** Only the wall behind the counter is green. */
  const isWallGreen = async (preset: number) => {
    await post('ptz', { s, camera, preset });
    const { data, width } = await look();
    // Takes the pixel in the middle of row 10. With four bytes a pixel and a width of 640, it
    // starts at 4 × (6400 + 320) = 26,880.
    const [red = 0, green = 0] = data.subarray(4 * (10 * width + width / 2));
    return green > red + 5;
  };
  const { body } = await get('ptz', { s, camera });
  expect(body).toMatchObject({ Presets: [{ name: 'Counter' }, { name: 'Windows' }] });
  expect(await look()).toMatchObject(size);
  // The two calls run one after the other, as they must: each moves the same view before it looks.
  expect([await isWallGreen(1), await isWallGreen(2)]).toEqual([true, false]);
});

test('a deleted view closes its sockets, and those of other views stay open', async () => {
  const session = await startSession();
  const { service, post, s } = session;
  const views = [await makeView(session, canteen, 'panorama'), await makeView(session, canteen, 'dewarp')];
  const [panorama = 0, dewarp = 0] = views;
  const watch = (id: number) => openStream(service, `s=${s}&camera=${id}&format=transcodedJpeg&w=160&h=90`);
  // Both sockets are open before anything is deleted, but only that of the panorama is kept for
  // the wait below.
  const [watched] = await Promise.all(views.map(watch));
  await post('digitalPtz', { s, ptz: panorama, action: 'delete' });
  await watched?.closed;
  // Polled because the service may count the socket out a little after the client has seen it
  // close.
  await expect.poll(() => service.openStreamsByCamera(2)).toEqual({ [dewarp]: 1 });
  expect(service.openViews(2)).toMatchObject([{ id: dewarp, camera: canteen, kind: 'dewarp' }]);
  // Ending the session takes its remaining view with it, without a delete request.
  service.endSession(s);
  expect(service.openViews(2)).toEqual([]);
});

test('a mechanical camera moves and reports motion until it is told to stop', async () => {
  const { service, get, post, s } = await startSession();
  const position = () => service.getPtzPosition(2, yard);
  expect(position()).toEqual({ pan: 0, tilt: 0, zoom: 1, isMoving: false });
  await post('ptz', { s, camera: yard, dir: 'upRight' });
  // A single command keeps the camera going, so the pan grows without further requests.
  await expect.poll(() => position().pan).toBeGreaterThan(1);
  const { body } = await get('status', { s, camera: yard });
  expect(body).toMatchObject({ camera: [{ id: yard, status: { motion: true } }] });
  await post('ptz', { s, camera: yard, dir: 'none' });
  // Taken after the stop was answered, and compared again below to show that refused commands move
  // nothing.
  const stopped = position();
  expect(stopped).toMatchObject({ zoom: 1, isMoving: false });

  // One bad value of each kind: a preset that does not exist, an unknown direction and a speed
  // that is no number.
  for (const [name, value] of Object.entries({ preset: 9, dir: 'away', pspeed: 'fast' })) {
    const answer = await post('ptz', { s, camera: yard, [name]: value });
    expect(answer.body).toMatchObject({ success: false });
  }
  expect(position()).toEqual(stopped);
  // Refused commands leave no trace in the list, so only the move and the stop remain.
  const obeyed = service.ptzCommands().map(({ camera, kind, value }) => [camera, kind, value]);
  expect(obeyed).toEqual([
    [yard, 'move', 'upRight'],
    [yard, 'stop', 'none'],
  ]);
});

test('live pictures follow a mechanical camera, and its recordings show it at home', async () => {
  const { service, get, post, s } = await startSession();
  const asked = { s, camera: yard, format: 'transcodedJpeg', w: 320, h: 180 };
  // Fixed once, so that the recording is asked for at the very same moment before and after the
  // move.
  const minuteAgo = new Date(Date.now() - 60_000).toISOString();
  const look = async (path: 'video' | 'searchSnapshot', data = {}) =>
    areaOf((await get(path, { ...asked, ...data })).bytes);
  const { next } = await openStream(service, `s=${s}&camera=${yard}&format=transcodedJpeg&w=320&h=180`);
  // The JPEG starts after the first 29 bytes of a message, which must be cut off before the image
  // can be loaded.
  const streamed = async () => areaOf((await next()).subarray(29));
  // Both pictures must be taken before the preset is called, as they are the measure for the rest.
  const [home, recorded] = [await streamed(), await look('searchSnapshot', { time: minuteAgo })];

  await post('ptz', { s, camera: yard, preset: 2 });
  await expect.poll(() => service.getPtzPosition(2, yard).isMoving).toBe(false);
  const there = await look('video');
  expect(meanDifference(there, home)).toBeGreaterThan(10);
  // The stream may still bring pictures from before or during the move, so it is read until one
  // matches the new position.
  await expect.poll(async () => meanDifference(there, await streamed())).toBeLessThan(3);
  // Exact equality is possible here, since the recorded picture depends on its time and not on
  // where the camera points now.
  expect(await look('searchSnapshot', { time: minuteAgo })).toEqual(recorded);
});
