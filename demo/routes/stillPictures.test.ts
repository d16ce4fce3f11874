/*
 * Asks a running service for pictures and checks the answers by size, status, bytes, or the marks
 * that can be read back out of the pixels. Each test starts a service of its own, so settings made
 * in one don't reach another. A picture depends on the moment asked for, so the tests that compare
 * pictures or frame numbers hold that moment still, by faking the date, by asking for a fixed full
 * hour, or by working out the time once.
 */
import { loadImage } from '@napi-rs/canvas';
import { mapValues } from 'es-toolkit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { CLIP_HOUR } from '../clips/clips';
import { frameNumberAt, readFrameNumber } from '../frameNumbers';
import { readFrameOwner } from '../frameOwners';
import { motionBetween } from '../pictures/motion';
import { nameAndClock, type Osd } from '../site/cameraSettings';
import { cameraIds } from '../site/depot/cameras';
import { numberOf } from '../testing/numberOf';
import { pixelsOf } from '../testing/pixelsOf';
import { startService } from '../testing/startService';
import { readOwner } from '../thumbnailOwners';

/** A camera on its side: 1080 × 1920. */
const camera = cameraIds.roofStair;

// The source is 1080 wide and 1920 high. A width alone brings its height along: 90 × 1920 / 1080 =
// 160. Width and height together are taken as they stand, even where 320 × 320 distorts the
// picture. A named size is a box to fit into: 80 high leaves 80 × 1080 / 1920 = 45 wide.
test.each<{ name: keyof typeof urls; asked: Record<string, string | number>; size: [number, number] }>([
  { name: 'video', asked: { format: 'transcodedJpeg', w: 320, h: 320, q: 5 }, size: [320, 320] },
  { name: 'video', asked: { format: 'transcodedJpeg', w: 90 }, size: [90, 160] },
  { name: 'video', asked: { format: 'transcodedJpeg', q: 5 }, size: [1080, 1920] },
  { name: 'video', asked: { format: 'jpeg' }, size: [1080, 1920] },
  { name: 'legacyGetFrame', asked: { q: 8, w: 90, h: 160 }, size: [90, 160] },
  { name: 'cachedThumbnail', asked: { size: 'size80x80' }, size: [45, 80] },
])('$name answers $asked with a picture of $size', async ({ name, asked, size }) => {
  const { ask } = await startService();
  // Picture addresses part their pairs with ";" and end with the time.
  const pairs = Object.entries({ s: 2, camera, ...asked }).map((pair) => pair.join('='));
  const { bytes } = await ask(`${urls[name]}?${pairs.join(';')};${Date.now()}`);
  // The size is read from the decoded picture, so bytes that are no picture at all fail here.
  const { width, height } = await loadImage(bytes);
  expect([width, height]).toEqual(size);
});

// Each row is laid over a request with session 2 and the camera on its side, so what a row names
// is what brings about the refusal.
test.each<{ asked: Record<string, string | number>; status: number }>([
  { asked: { camera: cameraIds.sideGate }, status: 503 },
  { asked: { camera: cameraIds.fuelStore }, status: 503 },
  { asked: { camera: 1 }, status: 404 },
  { asked: { s: '0x99' }, status: 403 },
  { asked: { w: 99_999, h: 99_999 }, status: 400 },
  { asked: { camera: cameraIds.frontDoor, format: 'h264', multipart_encode: 1 }, status: 400 },
])('there is no picture for $asked: $status', async ({ asked, status }) => {
  const { get } = await startService();
  expect((await get('video', { s: 2, camera, ...asked })).status).toBe(status);
});

test('a recorded moment always gives the same picture, as long as it is kept', async () => {
  const { get } = await startService();
  // The time is worked out anew at each call, so two calls with the same minutes mean the same
  // moment only while the clock stands still.
  const at = async (minutes: number) => {
    const time = new Date(Date.now() - minutes * 60_000).toISOString();
    return get('searchSnapshot', {
      s: 2,
      camera: cameraIds.workshop, // with the clock in its pictures
      time,
      format: 'transcodedJpeg',
      w: 320,
      h: 180,
    });
  };
  // Only the date is faked. Timers stay real, so requests that wait for one still come to an end.
  vi.useFakeTimers({ toFake: ['Date'] });
  // This runs after a failed expectation too, so that the faked date doesn't reach the next test.
  onTestFinished(() => void vi.useRealTimers());
  const [first, second, other] = [await at(60), await at(60), await at(90)];
  expect(first.bytes.equals(second.bytes)).toBe(true);
  expect(first.bytes.equals(other.bytes)).toBe(false);
  // 60 × 24 × 30 = 43,200 minutes are thirty days, further back than this camera's recordings go.
  expect((await at(60 * 24 * 30)).status).toBe(404);
});

// At 15 frames a second a frame lasts 66.67 ms. After 66 ms the first one still stands (66 × 15 /
// 1000 = 0.99), after 67 ms the next has come (1.005), and after 999 ms it is the fourteenth after
// the first (14.985). The sizes differ to show that the number can be read from small and
// distorted pictures as well.
test.each<{ after: number; frames: number; size: Record<string, number> }>([
  { after: 66, frames: 0, size: {} },
  { after: 67, frames: 1, size: { w: 160, h: 90, q: 1 } },
  { after: 999, frames: 14, size: { w: 500, h: 500 } },
])('$after ms after a full hour, a numbered camera is $frames frames on', async ({ after, frames, size }) => {
  const { get } = await startService({ recorders: ['testRoom'] });
  // Minute −60 rolls back to the start of the hour before: at 14:25 this is 13:00. The moments
  // asked for thus lie at least about an hour back, whenever the test runs.
  const hour = new Date().setUTCMinutes(-60, 0, 0);
  const time = new Date(hour + after).toISOString();
  const { bytes } = await get('searchSnapshot', { s: 20, camera: 16, time, ...size });
  expect(await numberOf(bytes)).toBe(frameNumberAt(hour, 15) + frames);
});

test.each<{
  path: 'cachedThumbnail' | 'video';
  size: Record<string, string | number>;
  readWhose: typeof readOwner;
}>([
  { path: 'cachedThumbnail', size: { size: '80x80' }, readWhose: readOwner },
  { path: 'video', size: { format: 'transcodedJpeg', w: 320, h: 180 }, readWhose: readFrameOwner },
])('a picture of the test room tells whose it is: $path', async ({ path, size, readWhose }) => {
  const { get } = await startService({ recorders: ['testRoom', 'testRoom'] });
  // The view is made in the session of recorder 120, and its id is then used like a camera number
  // there.
  const { body } = await get('digitalPtz', { s: 120, camera: 16, type: 'panorama' });
  const { ptzId } = body as { ptzId: number };
  // Camera numbers repeat on both recorders, so a picture that told only its camera would not
  // pass.
  const owners = [20, 120].flatMap((recorder) => [1, 10, 16].map((camera) => ({ recorder, camera })));
  if (path === 'video') owners.push({ recorder: 120, camera: ptzId });
  const pictures = owners.map(({ recorder: s, camera }) => get(path, { s, camera, ...size }));
  // Promise.all keeps the order of the requests, whichever is answered first, so the results can
  // be compared with the owners one by one.
  const read = (await Promise.all(pictures)).map(async ({ bytes }) => readWhose(await pixelsOf(bytes)));
  expect(await Promise.all(read)).toEqual(owners);
});

test.each([
  { picture: 'a round one', camera: cameraIds.canteen, frameRate: 12 },
  { picture: 'one on its side', camera: cameraIds.roofStair, frameRate: 10 },
])('where all cameras are numbered, $picture tells whose it is, and which', async ({ camera, frameRate }) => {
  const { get } = await startService({ isNumbered: true });
  const hour = new Date().setUTCMinutes(-60, 0, 0);
  const asked = { s: 2, camera, time: new Date(hour).toISOString() };
  // The thumbnail and the recorded frame are marked in different ways, which is why each has its
  // own reader below.
  const [recorded, thumbnail] = [await get('searchSnapshot', asked), await get('cachedThumbnail', asked)];
  const pixels = await pixelsOf(recorded.bytes);
  expect(readFrameNumber(pixels)).toBe(frameNumberAt(hour, frameRate));
  expect(readFrameOwner(pixels)).toEqual({ recorder: 2, camera });
  expect(readOwner(await pixelsOf(thumbnail.bytes))).toEqual({ recorder: 2, camera });
});

test('where all cameras are numbered, no two that send H.264 have a number in common', async () => {
  const { service } = await startService({ recorders: ['depot', 'testRoom'], isNumbered: true });
  // Cameras without a first number fall out here, as flatMap drops an empty list.
  const numbers = service.numberedCameras().flatMap(({ firstNumber }) => firstNumber ?? []);
  // Without this, an empty or very short list would pass the check for duplicates.
  expect(numbers.length).toBeGreaterThan(16);
  expect(new Set(numbers).size).toBe(numbers.length);
});

test('a picture shows the time of day at its recorder', async () => {
  const { get, logIn } = await startService({ recorders: ['northGate', 'warehouse'] });
  const asked = { camera: 771, time: new Date(Date.now() - 60_000).toISOString(), w: 320, h: 180 };
  const gate = await get('searchSnapshot', { ...asked, s: await logIn(1, 'operator', 'pä ss&1') });
  const warehouse = await get('searchSnapshot', { ...asked, s: 12 });
  // Two refusals could differ in their bytes as well, so both answers must be pictures before they
  // are compared.
  expect([gate.status, warehouse.status]).toEqual([200, 200]);
  expect(gate.bytes.equals(warehouse.bytes)).toBe(false); // all but their clocks is alike
});

test('a camera writes its name into its pictures for as long as it has no on-screen text', async () => {
  const { get, post } = await startService();
  const asked = { s: 2, camera: cameraIds.workshop };
  // Worked out once for all three pictures: a clock in them shows the same time, and what differs
  // can only come from the text settings.
  const time = new Date(Date.now() - 60_000).toISOString();
  const draw = async () => (await get('searchSnapshot', { ...asked, time, w: 320, h: 180 })).bytes;
  // Settings travel as form fields, so their values are turned into text first.
  const setText = (osd: Osd) => post('camera', { ...asked, ...mapValues(osd, String) });
  const captioned = await draw();
  await setText(nameAndClock);
  expect((await draw()).equals(captioned)).toBe(false);
  // With the display off, the camera is back to writing its name itself, and the picture matches
  // the first one byte for byte.
  await setText({ ...nameAndClock, display: 0 });
  expect((await draw()).equals(captioned)).toBe(true);
});

// For the clip, the walk is looked up in the clip's own hour and the clock is set 43,200,000 ms
// later. The motion expected then can only come from the clip repeating, not from the time of day.
test.each([
  { picture: 'its picture', name: 'reception', scene: 'lobby', from: Date.now(), shift: 0 },
  // Twelve hours after that of the clip: at night, when there is next to no motion.
  { picture: 'its clip', name: 'aisle', scene: 'aisle', from: CLIP_HOUR.start, shift: 12 * 3_600_000 },
] as const)(
  'a camera reports motion while something moves in $picture',
  async ({ name, scene, from, shift }) => {
    const { get } = await startService();
    // Not the first one: it may have begun before.
    const [, walk] = motionBetween(scene, from, from + 24 * 3_600_000);
    if (!walk) throw new Error(`nobody walks through the ${scene} all day`);
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const hasMotion = async (time: number) => {
      // The service is asked for its present state, so the clock has to be moved before each
      // request. The three calls below must therefore run one after the other; side by side they
      // would overwrite each other's time.
      vi.setSystemTime(time + shift);
      const { body } = await get('status', { s: 2, camera: cameraIds[name] });
      return (body as { camera: { status: { motion: boolean } }[] }).camera[0]?.status.motion;
    };
    // A walk includes its start and excludes its end: still 1 ms before it, moving at its first
    // millisecond, still again at its end.
    expect([await hasMotion(walk.start - 1), await hasMotion(walk.start), await hasMotion(walk.end)]).toEqual(
      [false, true, false],
    );
  },
);
