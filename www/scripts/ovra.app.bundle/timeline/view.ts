import { SHOWN_INTERVALS } from './zoom';

/**
 * Which time lies where on the strip. Its columns are pixels of the screen, and counted from 1970 on: so all that is
 * drawn moves by whole pixels and keeps its shape, and there is nothing to draw until it has moved by one.
 */
export type View = {
  /** Of two main lines of the scale, in milliseconds. */
  interval: number;
  msPerColumn: number;
  first: number;
  columns: number;
};

/** @param time what stands in the middle */
export function getView(time: number, interval: number, columns: number): View {
  const msPerColumn = (interval * SHOWN_INTERVALS) / columns;
  return { interval, msPerColumn, first: Math.round(time / msPerColumn - columns / 2), columns };
}

/** Counted from the left edge of the strip. */
export const columnAt = ({ msPerColumn, first }: View, time: number): number =>
  Math.round(time / msPerColumn) - first;

/** The time at the left edge of a column. */
export const timeAt = ({ msPerColumn, first }: View, column: number): number =>
  (first + column) * msPerColumn;
