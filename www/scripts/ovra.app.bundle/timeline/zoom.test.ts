import { expect, test } from 'vitest';
import { followPinch, followWheel } from './zoom';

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
    pinch = next.pinch;
    sum += next.steps;
  }
  expect(sum).toBe(steps);
});

test.each([
  { name: 'one notch of a mouse', deltas: [100], steps: -1 },
  { name: 'two quick notches the other way', deltas: [-120, -120], steps: 2 },
  { name: 'a trackpad, a little at a time', deltas: [-3, -4, -2.5, -3, -4, -4], steps: 2 },
  { name: 'a trackpad that turns back', deltas: [-9, 2, -9], steps: 0 },
])('$name zooms by $steps steps', ({ deltas, steps }) => {
  let turned = 0;
  let sum = 0;
  for (const delta of deltas) {
    const next = followWheel(turned, delta);
    turned = next.turned;
    sum += next.steps;
  }
  expect(sum).toBe(steps);
});
