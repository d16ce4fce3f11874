/*
 * Drives one Repetition, shared by all tests, through the `state` and `isHeld` variables that it
 * reads, and counts its calls of `ask` while a stopped clock moves on. Its count of attempts
 * outlives `stop`, and starts again only with a different outcome.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { stopClock } from '../../test/browser/stopClock';
import type { LinkState } from './LinkState';
import { hurry, Repetition } from './Repetition';

let state: LinkState;
let isHeld = false;
/**
 * An attempt forgets the followed state before it asks. Calling `follow` here, with the state
 * unchanged, stands for an attempt in vain and sets the timer for the next pause.
 */
const ask = vi.fn(() => repetition.follow());
const repetition = new Repetition({ owner: 'depot', getState: () => state, ask, isHeld: () => isHeld });

/** How often it is asked for in so many seconds. */
function countIn(seconds: number): number {
  ask.mockClear();
  vi.advanceTimersByTime(seconds * 1000);
  return ask.mock.calls.length;
}

afterEach(() => {
  repetition.stop();
  isHeld = false;
});

test.each<{ is: LinkState; seconds: number[] }>([
  { is: 'failed', seconds: [5, 10, 20, 40, 45, 45] },
  { is: 'doubted', seconds: [5, 20, 20] },
  { is: 'missed', seconds: [5, 10, 20, 40, 45] },
])('what is $is is asked for again after $seconds seconds', ({ is, seconds }) => {
  stopClock();
  state = is;
  repetition.follow();
  repetition.follow();
  // Nothing may come until the last second of each pause, and exactly one call within it. The
  // second `follow` above must not add a timer.
  expect(seconds.map((each) => [countIn(each - 1), countIn(1)])).toEqual(seconds.map(() => [0, 1]));
});

test.each<LinkState>(['notAsked', 'asking', 'known', 'refused'])('what is %s is left alone', (is) => {
  stopClock();
  state = 'failed';
  repetition.follow();
  state = is;
  repetition.follow();
  hurry();
  expect([countIn(600), vi.getTimerCount()]).toEqual([0, 0]);
});

test('what is missing is asked for at once where somebody needs it, but never while all is held', () => {
  stopClock();
  state = 'failed';
  repetition.follow();
  hurry('warehouse');
  expect(ask).toHaveBeenCalledTimes(0);
  hurry('depot');
  hurry();
  expect(ask).toHaveBeenCalledTimes(2);

  isHeld = true;
  hurry();
  // Held attempts set the timer anew but don't count, so the pause stays at 20 seconds after the
  // two above.
  expect(countIn(600)).toBe(0);
  isHeld = false;
  expect(countIn(45)).toBeGreaterThan(0);
});

test('an attempt that somebody needs to succeed is followed by another one at once', () => {
  stopClock();
  state = 'asking';
  repetition.follow();
  hurry();
  state = 'failed';
  repetition.follow();
  // The next pause is at least 10 seconds, so 8 more stay quiet.
  expect([countIn(1), countIn(8)]).toEqual([1, 0]);
});
