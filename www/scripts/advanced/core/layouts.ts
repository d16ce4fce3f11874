import type { Layout } from '../../api-v2/video/Layout';

/** The place of one panel: left, top, width and height, in cells. */
type Place = readonly [left: number, top: number, width?: number, height?: number];

/** Cells of one size, row by row. */
const cells = (columns: number, rows: number, left = 0, top = 0): Place[] =>
  Array.from({ length: columns * rows }, (_, index) => [
    left + (index % columns),
    top + Math.floor(index / columns),
  ]);

/** @param ws whether the layout is meant for wide screens */
function layout(width: number, height: number, places: readonly Place[], ws = false): Layout {
  return {
    name: `${places.length}`,
    width,
    height,
    length: places.length,
    slots: places.map(([left, top, width = 1, height = 1]) => ({ top, left, width, height })),
    aspectRatio: 4 / 3,
    ws,
  };
}

/**
 * The layouts that the tool bar offers, the fewest panels first. Addresses that people keep name a layout by its place in
 * this list: so it never changes, and a new one can only follow at the end.
 */
export const layouts: readonly Layout[] = [
  layout(1, 1, cells(1, 1)),
  layout(2, 2, cells(2, 2)),
  layout(3, 3, [[0, 0, 2, 2], ...cells(1, 2, 2), ...cells(3, 1, 0, 2)]),
  layout(4, 4, [[0, 0, 2, 2], [2, 0, 2, 2], [0, 2, 2, 2], ...cells(2, 2, 2, 2)]),
  layout(4, 4, [[0, 0, 3, 3], ...cells(1, 3, 3), ...cells(4, 1, 0, 3)]),
  layout(3, 3, cells(3, 3)),
  layout(4, 4, [[0, 0, 2, 2], [2, 0, 2, 2], ...cells(4, 2, 0, 2)]),
  layout(4, 3, cells(4, 3), true),
  layout(4, 4, [[0, 0, 2, 2], ...cells(2, 2, 2), ...cells(4, 2, 0, 2)]),
  layout(4, 4, cells(4, 4)),
  layout(5, 4, cells(5, 4), true),
];
