/*
 * Checks how many items stay in the bar beside a menu that is 48 pixels wide.
 */
import { expect, test } from 'vitest';
import { countFittingItems } from './countFittingItems';

// At 140 the third item ends at 144 and misses 141, so each end gets 48 more and only 96 passes.
test.each([
  { widths: [48, 48, 48], available: 144, fitting: 3 },
  { widths: [48, 48, 48], available: 143.4, fitting: 3 },
  { widths: [48, 48, 48], available: 140, fitting: 1 },
  { widths: [48, 48, 48, 48], available: 144, fitting: 2 },
  { widths: [48, 200, 48], available: 240, fitting: 1 },
  { widths: [48, 48], available: 48, fitting: 0 },
  { widths: [], available: 0, fitting: 0 },
])('of items that are $widths wide, $fitting fit into $available', ({ widths, available, fitting }) => {
  expect(countFittingItems(widths, available, 48)).toBe(fitting);
});
