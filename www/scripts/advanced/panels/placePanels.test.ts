/*
 * Checks the layout's width and the last panel's place for four panels in rooms of three shapes.
 */
import { expect, test } from 'vitest';
import { layouts } from '../core/layouts';
import { placePanels } from './placePanels';

const fourPanels = layouts[1] as (typeof layouts)[number];

test.each([
  {
    room: 'a wide room',
    size: { width: 1000, height: 600 },
    width: 800,
    last: { height: 300, width: 400, top: 300, left: 400 },
  },
  {
    room: 'a room without a margin for the frame rate',
    size: { width: 800, height: 600 },
    width: 800,
    last: { height: 289, width: 400, top: 289, left: 400 },
  },
  {
    room: 'a high room',
    size: { width: 800, height: 1000 },
    width: 800,
    last: { height: 289, width: 400, top: 489, left: 400 },
  },
])('$room holds four panels in their shape', ({ size, width, last }) => {
  // Side margins under 80 make the frame rate take 20 + 2 rows = 22 pixels: 600 - 22 = 578, or 289
  // a row.
  const placed = placePanels(fourPanels, size, { width: 80, height: 20 });
  expect(placed.width).toBe(width);
  expect(placed.panels[3]).toEqual(last);
});
