/*
 * Feeds a stream's health measure with frames on a faked clock and checks whether the stream
 * counts as bad, steady or neither. Each case builds its frames from an interval and a delay, and
 * the verdict is read at the moment the clock has reached.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { liveSource } from '../page/sources';
import { Health } from './Health';

const source = liveSource('websocket-h264', { host: 'http://gate.example/', session: '1', id: 1, fps: 10 });

beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }));
afterEach(() => void vi.useRealTimers());

/** @param delayOf milliseconds by which a frame of the given number comes late */
function play(seconds: number, interval: number, delayOf: (frame: number) => number = () => 0) {
  const health = new Health(source);
  for (let frame = 0; frame * interval < seconds * 1000; frame++) {
    health.note(performance.now() - delayOf(frame));
    vi.advanceTimersByTime(interval);
  }
  return health;
}

test.each([
  { stream: 'as it should be', health: () => play(30, 100), is: 'steady' },
  { stream: 'of a camera that sends little while nothing moves', health: () => play(30, 1000), is: 'steady' },
  {
    stream: 'whose clock counts whole seconds',
    // The frame at 1300 ms is 300 late and so carries 1000.
    health: () => play(30, 100, (frame) => (frame % 10) * 100),
    is: 'steady',
  },
  {
    stream: 'of about one picture a second, with such a clock',
    health: () => play(30, 1020, (frame) => (frame * 20) % 1000),
    is: 'steady',
  },
  { stream: 'that comes later and later', health: () => play(30, 100, (frame) => frame * 5), is: 'neither' },
  { stream: 'with one picture in five seconds', health: () => play(30, 5000), is: 'bad' },
])('a stream $stream is $is', ({ health, is }) => {
  // Played only here, since the table is built before the clock is faked.
  const measured = health();
  const found = measured.isBad ? 'bad' : measured.isSteadyFor(20_000) ? 'steady' : 'neither';
  expect(found).toBe(is);
});

test('only the last seconds count, and nothing that follows a failure', () => {
  const health = play(30, 100);
  vi.advanceTimersByTime(15_000);
  expect([health.isBad, health.wasSteady]).toEqual([true, true]);
  for (let time = 0; time < 20_000; time += 100) {
    // Without a time no lag is noted, so freshness alone decides.
    health.note();
    vi.advanceTimersByTime(100);
  }
  expect(health.isBad).toBe(false);
  const broken = play(0.1, 100);
  // Cuts the picture's freshness off at 100 ms; 1900 ms later, only 100 of 2000 were fresh, a part
  // of 0.05.
  broken.end();
  vi.advanceTimersByTime(1900);
  expect(broken.isBad).toBe(true);
});
