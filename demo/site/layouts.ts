import type { Layout } from './arrangements';

/** Panels of one size, row by row. */
export const grid = (columns: number, rows: number): Layout => ({
  name: `${columns}x${rows}`,
  columns,
  rows,
  widescreen: columns > rows,
  slots: Array.from({ length: columns * rows }, (_, slot) => ({
    x: slot % columns,
    y: Math.floor(slot / columns),
    width: 1,
    height: 1,
  })),
});

/** One large panel with five small ones around it. */
export const oneLarge: Layout = {
  name: '1+5',
  columns: 3,
  rows: 3,
  widescreen: false,
  slots: [
    { x: 0, y: 0, width: 2, height: 2 },
    { x: 2, y: 0, width: 1, height: 1 },
    { x: 2, y: 1, width: 1, height: 1 },
    { x: 0, y: 2, width: 1, height: 1 },
    { x: 1, y: 2, width: 1, height: 1 },
    { x: 2, y: 2, width: 1, height: 1 },
  ],
};
