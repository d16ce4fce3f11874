import { length, middle, minus, type Point } from './points';
import type { Box } from './solids';

const AXES = [0, 1, 2] as const;

/** Whether a level or upright plane parts the two and leaves the eye on the side of the second. */
const isBehind = (first: Box, second: Box, eye: Point): boolean =>
  AXES.some(
    (axis) =>
      (first.high[axis] <= second.low[axis] && eye[axis] >= first.high[axis]) ||
      (first.low[axis] >= second.high[axis] && eye[axis] <= first.low[axis]),
  );

const distance = ({ low, high }: Box, eye: Point) => length(minus(middle([low, high]), eye));

/** Whether the first may hide a part of the second. */
export function covers(first: Box, second: Box, eye: Point): boolean {
  if (isBehind(first, second, eye)) return false;
  return isBehind(second, first, eye) || distance(first, eye) < distance(second, eye);
}

/** The order in which to paint, so that what is near hides what is far. */
export function backToFront<Item extends Box>(items: readonly Item[], eye: Point): Item[] {
  const waiting = new Set(items);
  const ordered: Item[] = [];
  const paint = (item: Item) => {
    if (!waiting.delete(item)) return;
    for (const other of waiting) if (covers(item, other, eye)) paint(other);
    ordered.push(item);
  };
  for (const item of items) paint(item);
  return ordered;
}
