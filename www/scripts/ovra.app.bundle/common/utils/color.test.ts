/*
 * Pins the exact strings of both functions, down to the spaces, which only the list of channels
 * has.
 */
import { expect, test } from 'vitest';
import { rgbaForArray, rgbaForColorAndOpacity } from './color';

// 0x007ac3 splits into 0, 0x7a = 122 and 0xc3 = 195. Values out of range are limited, not wrapped:
// 0x1000000 becomes white and -1 black. The shifts drop a fraction.
test.each([
  { color: 0x00_7a_c3, opacity: 40, expected: 'rgba(0,122,195,0.4)' },
  { color: 0x00_7a_c3, opacity: 7, expected: 'rgba(0,122,195,0.07)' },
  { color: 0x01_02_03, opacity: undefined, expected: 'rgba(1,2,3,1)' },
  { color: 0x01_02_03 + 0.9, opacity: 150, expected: 'rgba(1,2,3,1)' },
  { color: 0x1_00_00_00, opacity: -5, expected: 'rgba(255,255,255,0)' },
  { color: -1, opacity: 100, expected: 'rgba(0,0,0,1)' },
  { color: undefined, opacity: undefined, expected: 'rgba(0,0,0,1)' },
])('the colour $color with $opacity percent is $expected', ({ color, opacity, expected }) => {
  expect(rgbaForColorAndOpacity(color, opacity)).toBe(expected);
});

test('a list of channels is taken as it is', () => {
  expect(rgbaForArray([0, 122, 195, 0.4])).toBe('rgba(0, 122, 195, 0.4)');
});
