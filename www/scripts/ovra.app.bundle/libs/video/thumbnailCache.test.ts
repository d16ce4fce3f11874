/*
 * Tests the limits of the thumbnail cache in the browser's real session storage: how much goes
 * there, what stays in memory, what a failing storage does and how age is counted. The cache is a
 * single shared object, so each test begins and ends with both it and the storage emptied.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { thumbnailCache } from './thumbnailCache';

beforeEach(() => {
  sessionStorage.clear();
  // Also drops the remembered length, which would be wrong once the storage has been cleared
  // behind the cache's back.
  thumbnailCache.forget();
  onTestFinished(() => {
    sessionStorage.clear();
    thumbnailCache.forget();
  });
});

const keyOf = (camera: number) => `web/1/|${camera}-48`;
const keep = (count: number, length: number) => {
  for (let camera = 1; camera <= count; camera++)
    thumbnailCache.keep(keyOf(camera), `${camera}`.padEnd(length));
};
const storedLength = () =>
  Object.entries(sessionStorage).reduce((sum, [key, picture]) => sum + key.length + picture.length, 0);

test('stores two million characters, and keeps the last thousand of the other pictures in memory', () => {
  keep(1300, 10_000);
  expect(storedLength()).toBeGreaterThan(1_980_000);
  expect(storedLength()).toBeLessThanOrEqual(2_000_000);
  const found = Array.from({ length: 1300 }, (_, index) => thumbnailCache.find(keyOf(index + 1))?.trim());
  const stored = sessionStorage.length;
  // With its key, each picture takes 10,011 to 10,014 characters, so 199 fit into the storage. The
  // other 1101 go to memory, which keeps the last 1000: cameras 200 to 300 are lost, and index 300
  // is camera 301.
  expect(found.map((picture, index) => picture === `${index + 1}`)).toEqual(
    found.map((_, index) => index < stored || index >= 300),
  );
});

test('a storage that takes nothing more costs nothing else, and keeps what others have put there', () => {
  sessionStorage.setItem('audio-1', 'sound');
  const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  onTestFinished(() => setItem.mockRestore());
  keep(2, 100);
  expect(thumbnailCache.find(keyOf(2))?.trim()).toBe('2');
  thumbnailCache.forget();
  expect(thumbnailCache.find(keyOf(2))).toBeUndefined();
  expect(sessionStorage.getItem('audio-1')).toBe('sound');
});

test('a picture grows old also after a clock that was ahead has been set right', () => {
  vi.useFakeTimers({ toFake: ['Date', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  keep(1, 100);
  // One day back. An age taken from `Date` would come out negative here.
  vi.setSystemTime(Date.now() - 86_400_000);
  vi.advanceTimersByTime(60_000);
  expect(thumbnailCache.ageOf(keyOf(1))).toBe(60_000);
  expect(thumbnailCache.ageOf(keyOf(2))).toBe(Number.POSITIVE_INFINITY); // as one that an earlier run has left
});
