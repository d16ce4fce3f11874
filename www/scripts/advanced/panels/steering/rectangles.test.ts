/*
 * Checks the arithmetic of rectangles with tables of numbers: from a drawn selection to a part of
 * the picture in whole pixels, and from one part of a map to the next. Rectangles are written as
 * x, y, width, height. In the first two tables, a row without an expected rectangle wants
 * undefined.
 */
import { expect, test } from 'vitest';
import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import { fitInto } from '../letterbox';
import { cutOut, selectPart } from './cutOut';
import { fitMapPart, stepMap } from './mapSteps';

type Sides = [x: number, y: number, width: number, height: number];
const rectangle = ([x, y, width, height]: Sides) => ({ x, y, width, height });

const room = { width: 400, height: 300 };

test.each<{ what: string; selection: Sides; shown: Sides; wanted?: Sides }>([
  {
    what: 'that part of a picture that fills its panel',
    selection: [100, 75, 200, 150],
    shown: [0, 0, 1600, 1200],
    wanted: [400, 300, 800, 600],
  },
  {
    what: 'a part of a part, where black bars stand beside it',
    selection: [150, 50, 100, 100],
    shown: [800, 100, 600, 900],
    wanted: [950, 250, 300, 300],
  },
  {
    what: 'no more than the picture, from a selection that begins on the bars',
    selection: [0, 0, 200, 300],
    shown: [0, 0, 600, 900],
    wanted: [0, 0, 300, 900],
  },
  { what: 'nothing from a selection of the bars', selection: [10, 10, 80, 200], shown: [0, 0, 600, 900] },
  { what: 'nothing from a click', selection: [200, 150, 4, 100], shown: [0, 0, 1600, 1200] },
])('a selection gives $what', ({ selection, shown, wanted }) => {
  // In the second row, 600 by 900 fits into the room as 200 by 300 at x 100. The selection at x
  // 150 thus begins a quarter of the way across, and 800 + 0.25 × 600 gives 950.
  const part = selectPart(rectangle(selection), fitInto(rectangle(shown), room));
  expect(part && cutOut(part, rectangle(shown))).toEqual(wanted && rectangle(wanted));
});

const { left, right, up, upRight, downLeft, zoomIn, zoomOut } = ptzDirections;
const plan = { width: 2000, height: 1000 };

// Zooming in from 460 by 230 would leave a width of 360. The least on this plan is 200 × 2 = 400,
// so the part widens around its centre, from x 650 to 630.
test.each<{ direction: string; from: Sides; to?: Sides }>([
  { direction: zoomIn, from: [0, 0, 2000, 1000], to: [50, 25, 1900, 950] },
  { direction: zoomIn, from: [600, 300, 460, 230], to: [630, 315, 400, 200] },
  { direction: zoomIn, from: [600, 300, 400, 200] },
  { direction: zoomOut, from: [0, 25, 1900, 950], to: [0, 0, 2000, 1000] },
  { direction: zoomOut, from: [0, 0, 2000, 1000] },
  { direction: upRight, from: [1000, 200, 1000, 500], to: [1000, 175, 1000, 500] },
  { direction: downLeft, from: [20, 490, 1000, 500], to: [0, 500, 1000, 500] },
  { direction: left, from: [0, 200, 1000, 500] },
  { direction: right, from: [0, 0, 2000, 1000] },
  { direction: up, from: [0, 0, 1000, 500] },
])('a map goes $direction from $from to $to', ({ direction, from, to }) => {
  // toEqual ignores classes, so a DigitalPtzRectangle can match a plain object.
  expect(stepMap(rectangle(from), plan, direction)).toEqual(to && rectangle(to));
});

test.each<{ wanted: Sides; shown: Sides }>([
  { wanted: [100, 100, 1000, 100], shown: [100, 0, 1000, 500] },
  { wanted: [1900, 900, 50, 50], shown: [1600, 800, 400, 200] },
])('a map shows all of $wanted in its own proportions', ({ wanted, shown }) => {
  // In the second row, 50 by 50 grows to 400 by 200 around its centre, which gives x 1725; the
  // clamp moves that to 2000 − 400 = 1600.
  expect(fitMapPart(rectangle(wanted), plan)).toEqual(rectangle(shown));
});
