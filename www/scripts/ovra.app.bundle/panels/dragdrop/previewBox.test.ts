/*
 * Checks that a dragged panel shrinks to fit 200 x 200 without being enlarged or distorted, and
 * that it is centred on the pointer.
 */
import { expect, test } from 'vitest';
import { getPreviewPlace, getPreviewSize } from './previewBox';

test.each([
  [400, 300, 200, 150],
  [300, 400, 150, 200],
  [150, 100, 150, 100],
])('a panel of %i x %i pixels is dragged as one of %i x %i', (width, height, ...preview) => {
  expect(Object.values(getPreviewSize({ width, height }, { width: 200, height: 200 }))).toEqual(preview);
});

test('the pointer is in the middle of the dragged panel', () => {
  // Half of 75 is 37.5, which rounds to 38, so x is 100 - 38 = 62.
  expect(getPreviewPlace({ x: 100, y: 100 }, { width: 75, height: 100 })).toEqual({ x: 62, y: 50 });
});
