/*
 * Takes a single `Repetition` through failure, a page change, a suspension, completion and a stop,
 * moving the timers by hand.
 */
import { expect, test, vi } from 'vitest';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { stopClock } from '../../../../test/browser/stopClock';
import ApplicationActions from '../actions/ApplicationActions';
import { playbackSuspension } from './managers/suspensions';
import { Repetition } from './Repetition';

test('what has failed is asked for after growing pauses, at once on another page, and never while it holds', async () => {
  forgetRun();
  stopClock();
  let progress: 'asking' | 'failed' | 'complete' = 'failed';
  const ask = vi.fn(() => repetition.follow());
  const repetition = new Repetition(() => progress, ask);
  /** How often it was asked for in so many seconds. */
  const countIn = (seconds: number) => {
    ask.mockClear();
    vi.advanceTimersByTime(seconds * 1000);
    return ask.mock.calls.length;
  };

  repetition.follow();
  // The second call finds a wait already running and must not start another.
  repetition.follow();
  expect([5, 10, 20, 40, 60, 60].map(countIn)).toEqual([1, 1, 1, 1, 1, 1]);
  ApplicationActions.changePage('doors');
  // The last count left one call in the mock, so the page change brings it to two.
  await expect.poll(() => ask.mock.calls.length).toBe(2);

  playbackSuspension.suspend('refreshing');
  expect(countIn(600)).toBe(0);
  playbackSuspension.release('refreshing');
  expect(countIn(60)).toBe(1);

  progress = 'complete';
  repetition.follow();
  expect([countIn(600), vi.getTimerCount()]).toEqual([0, 0]);
  progress = 'failed';
  repetition.follow();
  // Completion has put the pause back from 60 to 5 seconds, so five are enough here.
  expect(countIn(5)).toBe(1);
  repetition.stop();
  expect([countIn(600), vi.getTimerCount()]).toEqual([0, 0]);
});
