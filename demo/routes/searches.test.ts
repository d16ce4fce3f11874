/*
 * Tries searches in recordings: opening one, playing and stepping through it, fetching its frames,
 * and ending it. openSearch starts a service, logs in, opens a search and hands back `steer`,
 * which commands that search by its id alone. The clock is faked and stands still between calls,
 * so a search plays on only when a test calls `pass`, and positions can be reckoned exactly. Many
 * of the numbers rest on a gap in the recordings, from 12:09:50 to 12:10:00.
 */
import { loadImage } from '@napi-rs/canvas';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SearchStatusType } from '../../www/scripts/api-v2/head/states';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { frameNumberAt } from '../frameNumbers';
import type { DemoOptions } from '../steering';
import { numberOf } from '../testing/numberOf';
import { startService } from '../testing/startService';

const at = (clock: string) => `2025-12-04T${clock}Z`;
const numberAt = (clock: string) => frameNumberAt(Date.parse(at(clock)), 15);
const pass = (milliseconds: number) => vi.setSystemTime(Date.now() + milliseconds);

// Only Date is faked: timers go on, so that awaited requests can finish. The half second past
// 12:15:00 shows that a search into the future ends at a whole second.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: Date.parse(at('12:15:00.500')) }));
afterEach(() => void vi.useRealTimers());

/** A search in the first two cameras of the test room, from 12:09 to 12:11 unless told otherwise. */
async function openSearch(asked: Record<string, string> = {}, options: DemoOptions = {}) {
  const started = await startService({ recorders: ['testRoom', 'depot'], ...options });
  const s = await started.logIn(20, 'tester', 'pattern');
  // `asked` comes last, so that a test can replace any of these, even the session.
  const data = { s, camera: ['1', '2'], start: at('12:09:00'), end: at('12:11:00'), ...asked };
  const { body: found } = await started.get('search', data);
  const { search_id } = found as { search_id: string };
  const steer = async (path: string) =>
    (await started.ask(`${path}?search_id=${search_id}&output=json`)).body;
  return { ...started, s, search_id, found, steer };
}

test('a search finds the recordings on both sides of a gap, and nothing of the future', async () => {
  const { found } = await openSearch({ end: at('13:00:00') });
  const clips = [
    { startTime: at('12:09:00'), endTime: at('12:09:50') },
    { startTime: at('12:10:00'), endTime: at('12:15:00') },
  ];
  // The end of 13:00 is cut to 12:15:00. That leaves 50 s before the gap and 300 s after it: 350 s
  // at 15 frames a second for each of two cameras, 10500 frames.
  expect(found).toMatchObject({
    end_time: at('12:15:00'),
    frames: 2 * 350 * 15,
    videoInfo: [
      { deviceId: '1', clips },
      { deviceId: '2', clips },
    ],
  });
});

test('without a log-in, a search needs the key of the web service', async () => {
  const { found, get } = await openSearch({ s: '20' });
  expect(found).toEqual({ success: false, errorText: 'Resource key required' });
  const { key } = (await get('resourceKey', { output: 'json' })).body as { key: string };
  const { body } = await get('search', { s: 20, camera: 1, start: at('12:00:00'), end: at('12:00:01'), key });
  expect(body).toMatchObject({ frames: 15 });
});

// A recording holds its first moment but not its last: 12:10:00 has a frame, 12:09:50 has none.
test.each([
  { time: at('12:09:49.999'), status: 200 },
  { time: at('12:09:50'), status: 204 },
  { time: at('12:10:00'), status: 200 },
  { time: at('12:15:01'), status: 204 },
  { time: '2025-11-01T12:00:00Z', status: 204 },
  { time: at('12:10:00'), version: '9.6.9.0', status: 404 },
])('the frame of $time is answered with $status', async ({ time, version, status }) => {
  const { get, s, search_id } = await openSearch({}, { version });
  expect((await get('searchVideo', { s, search_id, camera: 1, format: 'jpeg', time })).status).toBe(status);
});

test('a search plays, pauses and steps, and shows the frame at which it stands', async () => {
  const { get, s, search_id, steer } = await openSearch();
  const shown = async (name: 'video' | 'legacyGetFrame', by: Record<string, string>) =>
    numberOf((await get(name, { ...by, camera: 2, w: 320, h: 180 })).bytes);
  // It plays at 100 from the start: 2 s forward, then 1 s back at half speed, then 1 s at rest,
  // which leaves it at 1.5 s.
  pass(2000);
  expect(await steer(`${urls.speed}/-50`)).toBe('-50');
  pass(1000);
  expect(await steer(`${urls.speed}/0`)).toBe('0');
  pass(1000);
  expect(await steer(urls.time)).toEqual({ timeWithMs: at('12:09:01.500'), time: at('12:09:01') });
  expect(await shown('video', { s, search_id })).toBe(numberAt('12:09:01.500'));
  // A step answers the frame counted from 0 at the start of the search: 1.5 s times 15 is 22.5,
  // which lies in frame 22, and one step on is 23.
  expect(await steer(`${urls.step}/+1`)).toEqual({ frame: 23 });
  expect(await shown('legacyGetFrame', { s: search_id })).toBe(numberAt('12:09:01.500') + 1);
  expect(await steer(`${urls.step}/-1`)).toEqual({ frame: 22 });
});

test('the frames of a search are retrieved little by little, and none is shown or passed before', async () => {
  const { get, s, search_id, steer } = await openSearch({ start_paused: '1' }, { retrievalTime: 2000 });
  const { unknown, complete } = SearchStatusType;
  const total = 2 * 110 * 15;
  const look = async () => {
    const { body } = await get('searchStatus', { s: search_id });
    const frames = [at('12:09:01'), at('12:10:59')].map((time) =>
      get('searchVideo', { s, search_id, camera: 1, w: 80, h: 45, time }),
    );
    const { time } = (await steer(urls.time)) as { time: string };
    return { body, time, frames: (await Promise.all(frames)).map(({ status }) => status) };
  };

  await steer(`${urls.step}/+9999`); // there is no such frame yet
  // 5% is there at once: 165 of 3300 frames, or 5.5 s of the 110 s of recordings, so the step gets
  // no further than 12:09:05.
  expect(await look()).toMatchObject({
    body: { status: { status: unknown, frames: { retrieved: total * 0.05, total } } },
    time: at('12:09:05'),
    frames: [200, 204],
  });
  await steer(`${urls.speed}/20000`);
  // 20000 is 200 times normal speed and would pass the end within this second, but only half of
  // the 2 s of retrieval is over. 5% and half of the other 95% make 52.5%, or 57.75 s of
  // recordings: 50 s before the gap and 7.75 s after it, so it stands at 12:10:07.
  pass(1000);
  expect(await look()).toMatchObject({ time: at('12:10:07'), frames: [200, 204] });
  expect(await steer(urls.speed)).toBe('20000'); // it waits for the next ones
  pass(1000);
  expect(await look()).toMatchObject({
    body: { status: { status: complete, frames: { retrieved: total } } },
    time: at('12:11:00'),
    frames: [200, 200],
  });
  expect(await steer(urls.speed)).toBe('0');
});

test.each<{ noFrame: DemoOptions['noFrame']; pixels: boolean[] }>([
  { noFrame: undefined, pixels: [false, true, false] },
  { noFrame: 'empty', pixels: [false, false, false] },
  { noFrame: 'pixel', pixels: [true, true, true] },
])('where there is no frame, a picture of one pixel may say so: $noFrame', async ({ noFrame, pixels }) => {
  const { get, s, search_id } = await openSearch({ start: at('12:09:55'), start_paused: '1' }, { noFrame });
  const time = at('12:09:55');
  const asked = { s, search_id, format: 'jpeg' };
  // Asked for at 12:09:55, in the middle of the gap. The order is that of `pixels`, where false
  // stands for a 204 as well as for a bigger picture.
  const answers = [
    await get('searchVideo', { ...asked, camera: 1, time }),
    await get('searchVideo', { ...asked, camera: 2, time }),
    await get('video', { ...asked, camera: 2 }),
  ];
  const isPixel = async ({ status, bytes }: (typeof answers)[number]) => {
    if (status === 204) return false;
    const { width, height } = await loadImage(bytes);
    return width === 1 && height === 1;
  };
  expect(await Promise.all(answers.map(isPixel))).toEqual(pixels);
});

test('a search stops at its end', async () => {
  const { steer } = await openSearch();
  expect(await steer(urls.speed)).toBe('100');
  pass(200_000);
  expect(await steer(urls.speed)).toBe('0');
  expect(await steer(urls.time)).toMatchObject({ timeWithMs: at('12:11:00') });
});

test('an older web service answers step and time bare', async () => {
  const { steer } = await openSearch({ start_paused: '1' }, { version: '7.5.0.0' });
  pass(1000);
  // The step comes first, as the list is worked through in order. Paused, the search hasn't moved
  // in that second, so one frame of 1/15 s, 66.7 ms, gives .067.
  expect([await steer(`${urls.step}/+1`), await steer(urls.time)]).toEqual(['1', at('12:09:00.067')]);
});

test.each(['search_id', 's'] as const)('a search ends with the log-out of its %s', async (ended) => {
  const search = await openSearch();
  // logout takes the id of a search like that of a session; either way the search is gone, and
  // asking for its time gives 403.
  await search.get('logout', { s: search[ended] });
  expect((await search.get('time', { search_id: search.search_id })).status).toBe(403);
});

test('a search keeps its log-in alive, and shows nothing of another recorder', async () => {
  const { get, s, search_id, steer } = await openSearch();
  for (let round = 0; round < 3; round++) {
    pass(4 * 60_000);
    // Sends only search_id, so for 12 minutes no request names the log-in itself.
    await steer(urls.time);
  }
  expect((await get('getCameraList', { s })).status).toBe(200);
  expect((await get('video', { s: 2, search_id, camera: 257 })).status).toBe(403);
});
