/*
 * Checks the way from a rule's outline text to the enlarged picture: reading the polygon, choosing
 * the part of the frame around it, and fitting that part into the frame. The last two are tested
 * in a chain, the part from one being the input of the other.
 */
import { expect, test } from 'vitest';
import { calculateResolutionCoords, calculateZoomValues, readOutline } from './AnalyticUtils';

/**
 * `join` puts commas between the points: `ring(3)` is "0 0,1 1,2 2".
 */
const ring = (points: number) => Array.from({ length: points }, (_, index) => `${index} ${index % 7}`).join();

// Rows without `points` expect no outline at all: one unreadable point, such as 1e999, which
// parses to infinity, rejects the whole ring.
test.each([
  { title: 'a polygon', text: 'POLYGON ((1 2, 3.5 2, 3.5 4, 1 2))', points: 4 },
  { title: 'a polygon with a hole', text: 'polygon((1 2,3 2,3 4,1 2),(2 2,2 3,3 3,2 2))', points: 4 },
  { title: 'as many points as may be', text: `POLYGON ((${ring(1000)}))`, points: 1000 },
  { title: 'too many points', text: `POLYGON ((${ring(1001)}))` },
  { title: 'another shape', text: 'POINT (1 2)' },
  { title: 'a number that isn’t finite', text: 'POLYGON ((1 2, 1e999 2, 3 4, 1 2))' },
  { title: 'a point that lacks half', text: 'POLYGON ((1 2, 3, 3 4, 1 2))' },
  { title: 'an empty ring', text: 'POLYGON (())' },
  { title: 'a line', text: 'POLYGON ((1 2, 1 4, 1 2))', points: 3 },
  { title: 'a megabyte of spaces', text: `POLYGON ${' '.repeat(1_000_000)}` },
])('the outline in $title has $points points', ({ text, points }) => {
  expect(readOutline(text)?.length).toBe(points);
});

const frame = { width: 1920, height: 1080 };

// In the first row the object covers 768 to 960 across, 192 pixels. Half of that is added, 48 on
// either side, which gives x 720 and width 288. The height limits the scale to 1080 / 243, so 1280
// pixels are drawn, 320 from the left.
test.each([
  {
    place: 'in the middle',
    from: [4000, 4000],
    to: [5000, 5500],
    part: { x: 720, y: 391.5, width: 288, height: 243 },
    drawn: { x: 320, y: 0, width: 1280, height: 1080 },
  },
  {
    place: 'with the proportions of the frame',
    from: [2500, 2500],
    to: [5000, 5000],
    part: { x: 360, y: 202.5, width: 720, height: 405 },
    drawn: { x: 0, y: 0, ...frame },
  },
  {
    place: 'in the upper left corner',
    from: [100, 200],
    to: [1100, 1200],
    part: { x: 0, y: 0, width: 288, height: 162 },
    drawn: { x: 0, y: 0, ...frame },
  },
  {
    place: 'that reaches beyond the frame',
    from: [8000, -5000],
    to: [20_000, 20_000],
    part: { x: 960, y: 0, width: 960, height: 1080 },
    drawn: { x: 480, y: 0, width: 960, height: 1080 },
  },
])('an object $place is shown with what lies around it, as large as can be', (expected) => {
  const [[left = 0, top = 0], [right = 0, bottom = 0]] = [expected.from, expected.to];
  const outline = [
    [left, top],
    [right, top],
    [right, bottom],
    [left, bottom],
    [left, top],
  ] as const;
  const part = calculateResolutionCoords(outline, frame);
  expect(part).toEqual(expected.part);
  expect(calculateZoomValues(part, frame)).toEqual(expected.drawn);
});
