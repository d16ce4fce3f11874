/*
 * Feeds a Listing one answer per step on a stopped clock and compares what it gives back and its
 * state after each. Items are single letters that serve as their own keys, so a string stands for
 * a list and shows its order too.
 */
import { expect, test, vi } from 'vitest';
import { stopClock } from '../../test/browser/stopClock';
import { Listing } from './Listing';

test.each([
  { answers: ['ab', 'ab'], listed: ['ab', 'ab'], states: ['known', 'known'], what: 'a list that stays' },
  {
    answers: ['abc', 'c', 'c', 'c', 'abc'],
    listed: ['abc', 'abc', 'abc', 'c', 'abc'],
    states: ['known', 'doubted', 'doubted', 'missed', 'known'],
    what: 'a half list',
  },
  {
    answers: ['ab', '', 'ab', '', '', '', 'b'],
    listed: ['ab', 'ab', 'ab', 'ab', 'ab', '', 'b'],
    states: ['known', 'doubted', 'known', 'doubted', 'doubted', 'missed', 'missed'],
    what: 'an empty list that comes in spells',
  },
  {
    answers: ['abc', 'ac', 'a', 'ad', 'ad'],
    listed: ['abc', 'abc', 'abc', 'acd', 'ad'],
    states: ['known', 'doubted', 'doubted', 'doubted', 'missed'],
    what: 'one after the other going',
  },
  {
    answers: ['', '', ''],
    listed: ['', '', ''],
    states: ['doubted', 'doubted', 'known'],
    what: 'nothing at all',
  },
])('$what is believed only in the end', ({ answers, listed, states }) => {
  stopClock();
  const listing = new Listing<string>((item) => item);
  const seen = answers.map((answer) => {
    // Ten seconds apart, the third miss in a row comes exactly START_TIME after the first. So with
    // 'abc', 'c', 'c', 'c', the letters a and b go with the fourth answer.
    vi.advanceTimersByTime(10_000);
    listing.take([...answer]);
    return [listing.take([...answer]).join(''), listing.state]; // the second of two at once tells nothing new
  });
  expect(seen).toEqual(listed.map((list, index) => [list, states[index]]));
});

test('what a recorder that restarts leaves out stays as long as that may take, however often it is asked', () => {
  stopClock();
  const listing = new Listing<string>((item) => item);
  listing.take(['a', 'b']);
  const seen = Array.from({ length: 5 }, () => {
    // Five seconds exceed ANSWER_DISTANCE, so each answer counts. The third miss is enough in
    // number but only 10 seconds after the first; the fifth reaches 20.
    vi.advanceTimersByTime(5000);
    return listing.take(['a']).join('');
  });
  expect(seen).toEqual(['ab', 'ab', 'ab', 'ab', 'a']);
});
