import { expect, onTestFinished, test, vi } from 'vitest';
import { everySecond } from './everySecond';

test('seconds are counted from the start, until a stall has cost some of them', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const passed = performance.now.bind(performance);
  const start = passed();
  let stalled = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => passed() + stalled);
  onTestFinished(() => void vi.restoreAllMocks());

  const calls: number[] = [];
  const stop = everySecond(() => calls.push(performance.now() - start));
  vi.advanceTimersByTime(900);
  stalled += 300;
  vi.advanceTimersByTime(1800);
  expect(calls).toEqual([1300, 2000, 3000]);
  stalled += 5000;
  vi.advanceTimersByTime(3000);
  expect(calls.slice(3)).toEqual([9000, 10_000, 11_000]);
  stop();
  vi.advanceTimersByTime(3000);
  expect(calls).toHaveLength(6);
});
