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

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: Date.parse(at('12:15:00.500')) }));
afterEach(() => void vi.useRealTimers());

/** A search in the first two cameras of the test room, from 12:09 to 12:11 unless told otherwise. */
async function openSearch(asked: Record<string, string> = {}, options: DemoOptions = {}) {
  const started = await startService({ recorders: ['testRoom', 'depot'], ...options });
  const s = await started.logIn(20, 'tester', 'pattern');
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
  pass(2000);
  expect(await steer(`${urls.speed}/-50`)).toBe('-50');
  pass(1000);
  expect(await steer(`${urls.speed}/0`)).toBe('0');
  pass(1000);
  expect(await steer(urls.time)).toEqual({ timeWithMs: at('12:09:01.500'), time: at('12:09:01') });
  expect(await shown('video', { s, search_id })).toBe(numberAt('12:09:01.500'));
  expect(await steer(`${urls.step}/+1`)).toEqual({ frame: 23 });
  expect(await shown('legacyGetFrame', { s: search_id })).toBe(numberAt('12:09:01.500') + 1);
  expect(await steer(`${urls.step}/-1`)).toEqual({ frame: 22 });
});

test('the frames of a search are retrieved little by little', async () => {
  const { get, search_id } = await openSearch();
  const statusAfter = async (milliseconds: number) => {
    pass(milliseconds);
    return (await get('searchStatus', { s: search_id })).body;
  };
  const total = 2 * 110 * 15;
  const { unknown, complete } = SearchStatusType;
  expect(await statusAfter(10)).toMatchObject({
    status: { status: unknown, frames: { retrieved: 500, total } },
  });
  expect(await statusAfter(1000)).toMatchObject({
    status: { status: complete, frames: { retrieved: total } },
  });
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
  expect([await steer(`${urls.step}/+1`), await steer(urls.time)]).toEqual(['1', at('12:09:00.067')]);
});

test.each(['search_id', 's'] as const)('a search ends with the log-out of its %s', async (ended) => {
  const search = await openSearch();
  await search.get('logout', { s: search[ended] });
  expect((await search.get('time', { search_id: search.search_id })).status).toBe(403);
});

test('a search keeps its log-in alive, and shows nothing of another recorder', async () => {
  const { get, s, search_id, steer } = await openSearch();
  for (let round = 0; round < 3; round++) {
    pass(4 * 60_000);
    await steer(urls.time);
  }
  expect((await get('getCameraList', { s })).status).toBe(200);
  expect((await get('video', { s: 2, search_id, camera: 257 })).status).toBe(403);
});
