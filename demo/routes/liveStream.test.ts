/*
 * Opens live streams over WebSockets and checks what arrives: the bytes of JPEG and H.264
 * messages, their times and pace, and how streams pause, stall, are refused and end. Faults are
 * brought about through the methods of the service, and `openStream` hands out the messages one by
 * one. Many tests rest on `timeOf`, as the time in a message belongs to the frame and not to its
 * arrival.
 */
import { once } from 'node:events';
import { loadImage } from '@napi-rs/canvas';
import { expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { KEY_FRAME_DISTANCE } from '../clips/clips';
import type { H264Trait } from '../clips/h264Traits';
import type { DemoService } from '../DemoService';
import { frameNumberAt } from '../frameNumbers';
import { cameraIds } from '../site/depot/cameras';
import type { Answer } from '../steering';
import { numberOf } from '../testing/numberOf';
import { openStream } from '../testing/openStream';
import { startService } from '../testing/startService';

const JPEG = 's=20&camera=1&format=transcodedJpeg&w=320&h=180&q=5';
const H264 = 's=20&camera=1&format=h264';

const start = (...h264: H264Trait[]) => startService({ recorders: ['testRoom', 'depot'], h264 });

/**
 * Finds an ISO time of 24 characters, such as `2025-12-04T12:00:00.000Z`, anywhere in the message.
 * Without one the result is NaN, by which a test below recognises garbage.
 */
const timeOf = (message: Buffer) => Date.parse(/\d{4}-.{18}Z/.exec(message.toString('latin1'))?.[0] ?? '');

/** The NAL units of an H.264 message in hexadecimal digits, without the SEI. */
const unitsOf = (message: Buffer) =>
  message
    .toString('latin1')
    .split('\0\0\0\x01')
    .slice(2)
    .map((unit) => Buffer.from(unit, 'latin1').toString('hex'));

test('a JPEG message has the size that was asked for, and the time of the frame that it shows', async () => {
  const { take } = await openStream((await start()).service, JPEG);
  for (const message of await take(6)) {
    // The picture follows a head of 29 bytes, the last five of which are checked next.
    const jpeg = message.subarray(29);
    expect([...message.subarray(24, 29)]).toEqual([0, 0, 0, 0, 1]);
    expect(await loadImage(jpeg)).toMatchObject({ width: 320, height: 180 });
    // The number read from the picture has to fit the time in the head at 15 frames a second, so a
    // picture with the time of its neighbour fails.
    expect(await numberOf(jpeg)).toBe(frameNumberAt(timeOf(message), 15));
  }
});

test('H.264 begins with a key frame, has its heads escaped, and keeps its pace', async () => {
  const { take } = await openStream((await start()).service, H264);
  // One message more than the distance, so that the second key frame is among them.
  const messages = await take(KEY_FRAME_DISTANCE + 1);
  // The SEI announces 0x2d = 45 bytes: 40 of any value, then four zeros and a 1 for a key frame or
  // a 0 for another. H.264 puts a 03 after two zero bytes, so that no start code appears by
  // chance, and these do not count towards the 45. SPS (67), PPS (68) and the key picture (65)
  // follow, or a dependent one (41).
  const key = /^0000000106052d.{80}0000030000030180(00000001(67|68|65).+){3}$/;
  const dependent = /^0000000106052d.{80}00000300000300800000000141/;
  expect(messages.map((message) => message.toString('hex'))).toEqual(
    messages.map((_, index) => expect.stringMatching(index % KEY_FRAME_DISTANCE === 0 ? key : dependent)),
  );
  const times = messages.map(timeOf);
  // A precision of -3 allows 500 ms either way, so anything between 1.5 and 2.5 seconds will do.
  expect(Math.max(...times) - Math.min(...times)).toBeCloseTo(2000, -3);
});

test('paused H.264 goes on where it stood, and a switched one begins anew with other parameters', async () => {
  const { service } = await start();
  // A stream that is left alone gives the six frames which the paused one has to send as well, two
  // before its break and four after.
  const whole = (await (await openStream(service, H264)).take(6)).map(unitsOf);
  const { socket, next, take } = await openStream(service, H264);
  const before = await take(2);
  service.pauseStreams();
  // The ping shows that the connection is kept up while no frames come.
  await once(socket, 'ping');
  const resumed = Date.now();
  service.resumeStreams();
  const after = await take(4);
  expect([...before, ...after].map(unitsOf)).toEqual(whole);
  // The pictures go on where they stood, but their times follow the clock: the latest lies at
  // least one frame, 66 ms, after the end of the pause.
  expect(Math.max(...after.map(timeOf))).toBeGreaterThanOrEqual(resumed + 66);

  service.switchClips();
  const parameters = async () => unitsOf(await next())[0];
  // Each try takes the next message. Dependent frames have no SPS and are passed over until a key
  // frame brings one that differs from the first.
  await expect
    .poll(parameters, { interval: 1 })
    .toSatisfy((unit) => unit.startsWith('67') && unit !== whole[0]?.[0]);
});

test('B-frames come in the order of decoding, each with the time of its own picture', async () => {
  const { take } = await openStream((await start('bFrames')).service, H264);
  const times = (await take(9)).map(timeOf);
  // The messages put in the order in which their pictures are shown: the second to arrive is shown
  // fifth. The plain `sort` compares as text, which suits millisecond times with equally many
  // digits.
  expect([0, 3, 2, 4, 1, 7, 6, 8, 5].map((index) => times[index])).toEqual([...times].sort());
  expect(times[1]).toBeGreaterThan(times[2] ?? Number.NaN);
  // A frame that is sent ahead of its turn must still not bear a time in the future.
  expect(Math.max(...times)).toBeLessThanOrEqual(Date.now());
});

test.each<{ traits: H264Trait[]; sps: string }>([
  { traits: ['noVui'], sps: '6742c016d980a02ff950' },
  { traits: ['noVui', 'bFrames'], sps: '67640016acd980a02ff950' },
])('with $traits the SPS ends before its VUI', async ({ traits, sps }) => {
  const { next } = await openStream((await start(...traits)).service, H264);
  expect(unitsOf(await next())[0]).toBe(sps);
});

test('a slow camera with a clock of whole seconds reports its rate, and keeps it', async () => {
  const { service, get } = await start('fps5', 'wholeSeconds');
  expect((await get('getCameraList', { s: 20 })).bytes.toString()).toContain('"frameRate":5,');
  const opened = performance.now();
  const messages = await (await openStream(service, H264)).take(4);
  // Four frames at 5 a second have three gaps of 200 ms between them, 600 in all, less 10 for
  // inaccurate timers.
  expect(performance.now() - opened).toBeGreaterThan(590);
  expect(messages.map((message) => timeOf(message) % 1000)).toEqual([0, 0, 0, 0]);
});

test('who stops reading finds a gap afterwards, not every frame since', async () => {
  const { service } = await start();
  const [slow, fast] = await Promise.all([openStream(service, JPEG), openStream(service, JPEG)]);
  slow.socket.pause();
  const missed = (await fast.take(30)).map(timeOf);
  slow.socket.resume();
  const read = (await slow.take(30)).map(timeOf);
  // The last but one frame was sent while the slow client was not reading, so it has to fall into
  // the gap. The earliest ones may still reach it from buffers.
  expect(read).not.toContain(missed.at(-2));
});

test('garbage and half a frame pass, and the stream goes on', async () => {
  const { service } = await start();
  // Paused, so that no ordinary frame comes before or between the disturbances.
  service.pauseStreams();
  const { next, take } = await openStream(service, JPEG);
  service.disturbStreams('garbage');
  service.disturbStreams('halfFrame');
  service.resumeStreams();
  expect((await take(4)).map(timeOf)).toEqual([Number.NaN, Number.NaN, Number.NaN, Number.NaN]);
  // A JPEG ends with the marker FFD9. After four messages of garbage comes the half frame without
  // it, then a whole one.
  const isWhole = (message: Buffer) => message.toString('hex').endsWith('ffd9');
  expect([isWhole(await next()), isWhole(await next())]).toEqual([false, true]);
});

test.each<{ query?: string; answer?: Answer; error: string }>([
  { query: 's=0x99&camera=1&format=jpeg', error: '403' },
  { query: 's=20&camera=17&format=jpeg', error: '404' },
  { query: `s=2&camera=${cameraIds.fuelStore}&format=jpeg`, error: '503' },
  { query: `s=2&camera=${cameraIds.roof}&format=h264`, error: '400' },
  { answer: { status: 502 }, error: '502' },
  { answer: { fault: 'drop' }, error: 'socket hang up' },
  { answer: { fault: 'cut' }, error: 'socket hang up' },
])('a stream is refused with $error', async ({ query = JPEG, answer, error }) => {
  const { service } = await start();
  // Rows without an answer pass none, so there the service refuses by its own rules.
  service.answer(urls.video, ...(answer ? [answer] : []));
  await expect(openStream(service, query)).rejects.toThrow(error);
  expect(service.openStreams()).toBe(0);
});

test('a held stream opens when it is released, unless its client has left', async () => {
  const { service } = await start();
  service.hold(urls.video);
  // Opened directly, since `openStream` is awaited until the stream is open and this one has to
  // leave before. Leaving so early makes the socket emit an error, which would be thrown if nobody
  // listened.
  const leaving = new WebSocket(`${service.url}${urls.video}?${JPEG}`).on('error', () => {});
  await expect.poll(() => service.requests()).toHaveLength(1);
  leaving.terminate();
  const staying = openStream(service, JPEG);
  // Waiting for both requests makes sure that the first is known to be given up before the path is
  // released.
  await expect.poll(() => service.requests().map(({ isGivenUp }) => isGivenUp)).toEqual([true, false]);
  service.release(urls.video);
  await (await staying).next();
  expect(service.openStreams()).toBe(1);
});

test.each([JPEG, H264])(
  '%s stalls while its camera has lost its signal, and only the thumbnail stays',
  async (query) => {
    const { service, get } = await start();
    const [lost, other] = await Promise.all([
      openStream(service, query),
      openStream(service, 's=20&camera=2'),
    ]);
    await lost.next();
    service.setCameraStatus(20, 1, { loss: true });
    const lostAt = Date.now();
    // Frames of the other camera let some time pass, and show that only the one without a signal
    // stalls.
    await other.take(12);
    const statusOf = async (path: 'video' | 'cachedThumbnail') =>
      (await get(path, { s: 20, camera: 1, w: 320, h: 180 })).status;
    expect([await statusOf('video'), await statusOf('cachedThumbnail')]).toEqual([503, 200]);
    expect((await get('getCameraList', { s: 20 })).bytes.toString()).not.toContain('"state":1');

    service.setCameraStatus(20, 1, { loss: false });
    const resumedAt = Date.now();
    // The 0 gives `Math.max` a value to begin with, and lies too far back to count below.
    const times = [0];
    // A busy machine may still bring frames from before the loss.
    while (Math.max(...times) <= resumedAt) times.push(timeOf(await lost.next()));
    // Frames within 100 ms of either change may have been under way and are let through.
    expect(times.filter((time) => time > lostAt + 100 && time < resumedAt - 100)).toEqual([]);
  },
);

test('streams are counted for each camera of a recorder, until they close', async () => {
  const { service } = await start();
  const [first] = await Promise.all([
    openStream(service, JPEG),
    openStream(service, H264),
    openStream(service, 's=20&camera=3&format=jpeg'),
    openStream(service, `s=2&camera=${cameraIds.aisle}&format=jpeg`),
  ]);
  // Camera 1 has two streams and camera 3 has one; the stream of the depot belongs to recorder 2
  // and is left out.
  expect(service.openStreamsByCamera(20)).toEqual({ 1: 2, 3: 1 });
  first.socket.close();
  await expect.poll(() => service.openStreamsByCamera(20)).toEqual({ 1: 1, 3: 1 });
});

// A WebSocket reports 1005 when it was closed properly but without a code, and 1006 when the
// connection broke off without a closing message.
test.each<{ cause: string; end: (service: DemoService, s: string) => unknown; code: number }>([
  { cause: 'its session', end: (service, s) => service.endSession(s), code: 1005 },
  { cause: 'all sessions', end: (service) => service.endSessions(), code: 1005 },
  { cause: 'a cut message', end: (service) => service.disturbStreams('cut'), code: 1006 },
  { cause: 'all connections', end: (service) => service.cutConnections(), code: 1006 },
  { cause: 'the network', end: (service) => service.setOffline(true), code: 1006 },
  { cause: 'the web service', end: (service) => service.stop(), code: 1006 },
])('a stream ends with $cause', async ({ end, code }) => {
  const { service, logIn } = await start();
  // A session of its own, so that the first row has one to end.
  const s = await logIn(20, 'tester', 'pattern');
  const { closed } = await openStream(service, `s=${s}&camera=1&format=h264`);
  await end(service, s);
  expect(await closed).toBe(code);
  await expect.poll(() => service.openStreams()).toBe(0);
});

test('a stream over HTTPS is sent and cut like any other', async () => {
  const { service } = await startService({ recorders: ['testRoom'], protocol: 'https' });
  const { next, closed } = await openStream(service, H264);
  await next();
  service.cutConnections();
  await closed;
  await expect.poll(() => service.openStreams()).toBe(0);
});

test('a session is not idle while its stream is open', async () => {
  const { service, get, logIn } = await start();
  const [watching, idle] = [await logIn(20, 'tester', 'pattern'), await logIn(20, 'tester', 'pattern')];
  await openStream(service, `s=${watching}&camera=1&format=h264`);
  // Only the date jumps ahead by an hour, after both sessions have begun. The open stream is all
  // that tells them apart.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_000 });
  onTestFinished(() => void vi.useRealTimers());
  const statusOf = async (s: string) => (await get('getCameraList', { s })).status;
  expect([await statusOf(watching), await statusOf(idle)]).toEqual([200, 403]);
});
