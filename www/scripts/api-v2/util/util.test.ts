import { expect, test } from 'vitest';
import * as KZWEB2 from '..';
import { createCacheBreak } from './cacheBreak';

const { Date2IETF, IETF2Date, RGBA, pidToCameraId, parseRtspIpAddress, internal } = KZWEB2.util;

test.each([
  { date: '2024-03-05T07:08:09.045Z', whole: '2024-03-05T07:08:09Z', exact: '2024-03-05T07:08:09.045Z' },
  { date: '2024-12-31T23:59:59.000Z', whole: '2024-12-31T23:59:59Z', exact: '2024-12-31T23:59:59Z' },
  { date: 'no date', whole: '', exact: '' },
])('the date $date is written as $whole, or $exact', ({ date, whole, exact }) => {
  expect(Date2IETF(new Date(date))).toBe(whole);
  expect(Date2IETF(new Date(date), true)).toBe(exact);
});

test.each([
  { text: '2024-03-05T07:08:09.045Z', date: '2024-03-05T07:08:09.045Z' },
  { text: '2024-03-05T07:08:09', date: '2024-03-05T07:08:09.000Z' },
  { text: '2024-13-31T07:08:09Z', date: '2025-01-31T07:08:09.000Z' },
  { text: '2024-03-05 07:08:09', date: undefined },
  { text: '2024-03-05T07:08', date: undefined },
  { text: '2024-x-05T07:08:09Z', date: undefined },
  { text: `9${'0'.repeat(400)}-03-05T07:08:09Z`, date: undefined },
  { text: undefined, date: undefined },
])('the text $text is read as $date', ({ text, date }) => {
  expect(IETF2Date(text)?.toISOString()).toBe(date);
});

test.each([
  { address: 'rtsp://192.168.1.20:554/live', host: '192.168.1.20' },
  { address: 'rtsp://my-cam_2.example.test:554/live', host: 'my-cam_2.example.test' },
  { address: 'rtsp://user:pass@my-cam/live', host: 'my-cam' },
  { address: 'http://gate/proxy/10.0.0.7/live', host: '10.0.0.7' },
  { address: 'front door', host: null },
  { address: undefined, host: null },
])('the host of $address is $host', ({ address, host }) => {
  expect(parseRtspIpAddress(address)).toBe(host);
});

test('a camera id is made of the numbers of its device, as recorders make it', () => {
  expect(pidToCameraId(1, 2, 3)).toBe(771);
  expect(pidToCameraId(1, 2, 3, 1)).toBe(771 + 2 ** 28);
  expect(pidToCameraId(1, 2, 3, 8)).toBe(771 - 2 ** 31);
});

test.each([
  { color: '#FF8001', parts: [255, 128, 1, 0.5] },
  { color: 'FF8001', parts: [255, 128, 1, 0.5] },
  { color: 0xff8001, parts: [255, 128, 1, 0.5] },
  { color: 128, parts: [0, 0, 128, 0.5] },
  { color: '#f80', parts: [255, 136, 0, 0.5] },
  { color: '#FF800180', parts: [255, 128, 1, 0.25] },
  { color: 'rgb(255, 128, 1)', parts: [255, 128, 1, 0.5] },
  { color: 'red', parts: [255, 0, 0, 0.5] },
  { color: 'odd', parts: [0, 0, 0, 0] },
  { color: '', parts: [0, 0, 0, 0] },
])('the colour $color is parted into $parts', ({ color, parts }) => {
  const [red, green, blue, alpha] = RGBA(color, 0.5);
  expect([red, green, blue, Math.round(alpha * 100) / 100]).toEqual(parts);
});

test('the on-screen text of a camera names what it holds', () => {
  const { time, timezone } = KZWEB2.osdDisplay;
  const record = { position: KZWEB2.osdPosition.topLeft, display: time | timezone, fontName: 'Serif' };
  expect(internal.formatOsdInfo(record)).toEqual(
    new KZWEB2.CameraOsdInfo(KZWEB2.osdPosition.topLeft, false, true, false, true, 'Serif'),
  );
});

test('no two values against caches are alike, however fast they are made', () => {
  const values = Array.from({ length: 100 }, createCacheBreak);
  expect(new Set(values).size).toBe(values.length);
});
