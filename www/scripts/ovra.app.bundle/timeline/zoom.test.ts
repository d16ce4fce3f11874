/*
 * Runs whole sequences of finger distances through followPinch and compares the sum of their steps
 * with the expected zoom.
 */
import { expect, test } from 'vitest';
import { followPinch } from './zoom';

test.each([
  { name: 'spread to twice their distance', distances: [100, 200], steps: 1 },
  { name: 'spread to three times their distance', distances: [100, 300], steps: 2 },
  { name: 'spread in many small steps', distances: [100, 102, 105, 111, 118, 129, 140, 155, 170], steps: 1 },
  { name: 'close to a third of their distance', distances: [300, 250, 100], steps: -2 },
  { name: 'tremble', distances: [100, 108, 100, 93, 100, 107, 95, 104, 100], steps: 0 },
  { name: 'close after four tenths the other way', distances: [100, 150, 80], steps: -1 },
])('fingers that $name zoom by $steps steps', ({ distances: [first = 0, ...others], steps }) => {
  let pinch = { distance: first, tenths: 0 };
  let sum = 0;
  for (const distance of others) {
    const next = followPinch(pinch, distance);
    // The tenths left over count in the next call: 100 to 150 leaves four at distance 146.41, then
    // 80 adds six the other way, which discard those four and give step -1.
    pinch = next.pinch;
    sum += next.steps;
  }
  expect(sum).toBe(steps);
});
