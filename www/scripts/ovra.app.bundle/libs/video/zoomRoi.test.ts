/*
 * Tests the arithmetic of zoomed regions: limiting them to the picture, pinching, panning, and
 * carrying a region over to a panel of another shape. Regions are written as four numbers and
 * turned into objects by `roi`. The whole picture is 10,000 wide and high whatever its real shape,
 * and the smallest region measures 1000.
 */
import { expect, test } from 'vitest';
import { fitRoi, normalizeRoi, panRoi, pinchRoi } from './zoomRoi';

type Sides = [left: number, top: number, width: number, height: number];
const roi = ([left, top, width, height]: Sides) => ({ left, top, width, height });
const whole: Sides = [0, 0, 10_000, 10_000];
const half: Sides = [2500, 2500, 5000, 5000];
const smallest: Sides = [4000, 4000, 1000, 1000];

// The sides are limited before the place. In the last case 50 grows to 1000 first, and only then
// is the left edge moved from 9950 to 9000, so that the region ends at the picture's edge.
test.each<[wanted: Sides, given: Sides]>([
  [
    [-50, 20.7, 3000.9, 3000.9],
    [0, 20, 3000, 3000],
  ],
  [
    [9000, 0, 3000, 3000],
    [7000, 0, 3000, 3000],
  ],
  [
    [500, 0, 12_000, 5000],
    [0, 0, 10_000, 5000],
  ],
  [
    [9950, 0, 50, 50],
    [9000, 0, 1000, 1000],
  ],
])('the region %j becomes %j', (wanted, given) => {
  expect(normalizeRoi(roi(wanted))).toEqual(roi(given));
});

/**
 * Doesn't begin at 0, so that a pinch which forgets the offset of the area fails. `middle` lies at
 * half of both sides: (510 - 10) / 1000 and (270 - 20) / 500.
 */
const wide = { left: 10, top: 20, width: 1000, height: 500 };
const middle = { x: 510, y: 270 };
const corner = { x: 10, y: 20 };

test.each<{
  name: string;
  start: Sides;
  scale: number;
  from?: typeof middle;
  to?: typeof middle;
  end: Sides;
}>([
  { name: 'in the middle', start: whole, scale: 2, end: half },
  { name: 'in the corner', start: whole, scale: 2, from: corner, to: corner, end: [0, 0, 5000, 5000] },
  {
    name: 'that moves to the right',
    start: half,
    scale: 1,
    to: { x: 610, y: 270 },
    end: [2000, 2500, 5000, 5000],
  },
  { name: 'beyond the whole picture', start: half, scale: 0.1, end: whole },
  { name: 'beyond the smallest region', start: smallest, scale: 3, end: smallest },
])('a pinch $name turns $start into $end', ({ start, scale, from = middle, to = middle, end }) => {
  // For the move to the right, the fingers go from 0.5 to 0.6 of the width, so left becomes 2500 +
  // 0.5 * 5000 - 0.6 * 5000 = 2000. At the smallest region the side stays 1000, and so does the
  // place.
  expect(pinchRoi(roi(start), { scale, from, to }, wide)).toEqual(roi(end));
});

test('a picture that is moved follows the finger', () => {
  const area = { left: 0, top: 0, width: 500, height: 400 };
  // 100 of 500 pixels are a fifth of the region's 5000, so left falls by 1000; 40 of 400 are a
  // tenth, so top falls by 500.
  expect(panRoi(roi(half), { x: 100, y: 40 }, area)).toEqual(roi([1500, 2000, 5000, 5000]));
});

// The sizes of the first case differ by less than one percent in shape, which leaves the region
// untouched. In the third, the picture filled half of the panel's height and now fills all of it,
// so the distance of the region's centre from the middle doubles: (3750 - 5000) * 2 + 5000 - 2500
// = 0.
test.each<{ what: string; chosen: Sides; from: [number, number]; to: [number, number]; shown: Sides }>([
  {
    what: 'of the same shape',
    chosen: [1200, 7000, 3000, 3000],
    from: [1600, 900],
    to: [320, 181],
    shown: [1200, 7000, 3000, 3000],
  },
  {
    what: 'without the bars above and below',
    chosen: [0, 2500, 5000, 5000],
    from: [1600, 1800],
    to: [1600, 900],
    shown: [0, 2500, 5000, 5000],
  },
  {
    what: 'without the bars above and below',
    chosen: [0, 1250, 5000, 5000],
    from: [1600, 1800],
    to: [1600, 900],
    shown: [0, 0, 5000, 5000],
  },
  {
    what: 'with bars on both sides',
    chosen: [0, 0, 2000, 2000],
    from: [1600, 900],
    to: [3200, 900],
    shown: [2000, 0, 2000, 2000],
  },
  {
    what: 'where only a bar was seen',
    chosen: [0, 0, 1000, 1000],
    from: [1600, 9000],
    to: [1600, 900],
    shown: [0, 0, 1000, 1000],
  },
])('in a panel $what, the region $chosen becomes $shown', ({ chosen, from, to, shown }) => {
  const shapeOf = ([width, height]: [number, number]) => width / height;
  const shapes = { panelShape: shapeOf(from), pictureShape: shapeOf([1600, 900]) };
  expect(fitRoi({ ...roi(chosen), ...shapes }, shapeOf(to))).toEqual(roi(shown));
});
