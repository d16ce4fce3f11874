/*
 * Moves a fake clock through nearly four minutes of keepCallingEach and compares the second at
 * which each member was called.
 */
import { range } from 'es-toolkit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { keepCallingEach } from './keepCallingEach';

test('each member is called once in every interval, and never two at the same moment', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const start = Date.now();
  const calls: { member: number; second: number }[] = [];
  let members = range(60);
  const stop = keepCallingEach(
    () => members,
    (member) => calls.push({ member, second: Math.floor((Date.now() - start) / 1000) }),
    60_000,
  );
  vi.advanceTimersByTime(59_999);
  expect(calls).toEqual([]);
  vi.advanceTimersByTime(60_000);
  expect(calls).toEqual(members.map((member) => ({ member, second: 60 + member })));

  members = [7];
  calls.length = 0;
  // The list is read anew at 120 seconds. Its one member is called as the interval begins, and the
  // clock stops a millisecond before 240.
  vi.advanceTimersByTime(120_000);
  expect(calls.map(({ second }) => second)).toEqual([120, 180]);
  stop();
  expect(vi.getTimerCount()).toBe(0);
});
