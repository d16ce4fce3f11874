/*
 * Runs findNextPlace over 100 rows, ten to a screenful, expecting undefined where the place would
 * not change.
 */
import { expect, test } from 'vitest';
import { findNextPlace } from './findNextPlace';

// PageDown from 95 would reach 105, so it stops at 99.
test.each([
  { key: 'ArrowDown', from: 3, to: 4 },
  { key: 'ArrowUp', from: 0, to: undefined },
  { key: 'PageDown', from: 3, to: 13 },
  { key: 'PageDown', from: 95, to: 99 },
  { key: 'PageUp', from: 3, to: 0 },
  { key: 'Home', from: 50, to: 0 },
  { key: 'End', from: 50, to: 99 },
  { key: 'End', from: 99, to: undefined },
  { key: 'a', from: 50, to: undefined },
])('of 100 rows, $key leads from row $from to $to', ({ key, from, to }) => {
  expect(findNextPlace(key, from, 100, 10)).toBe(to);
});
