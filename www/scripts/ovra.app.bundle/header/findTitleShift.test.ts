/*
 * Checks that a title nears the middle of the bar only as far as its place allows.
 */
import { expect, test } from 'vitest';
import { findTitleShift } from './findTitleShift';

const BAR = { left: 10, width: 400 };

// The bar's middle is 210. In the fourth row 210 - 114 = 96 is wanted, but (112 - 100) / 2 leaves
// 6.
test.each([
  { place: { left: 58, width: 304 }, titleWidth: 100, shift: 0 },
  { place: { left: 58, width: 256 }, titleWidth: 100, shift: 24 },
  { place: { left: 106, width: 304 }, titleWidth: 100, shift: -48 },
  { place: { left: 58, width: 112 }, titleWidth: 100, shift: 6 },
  { place: { left: 58, width: 112 }, titleWidth: 112, shift: 0 },
])('a title of $titleWidth pixels in $place moves by $shift', ({ place, titleWidth, shift }) => {
  expect(findTitleShift(BAR, place, titleWidth)).toBe(shift);
});
