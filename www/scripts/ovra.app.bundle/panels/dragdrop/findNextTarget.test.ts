import { expect, test } from 'vitest';
import { findNextBox } from './findNextTarget';

const box = (left: number, top: number, width: number, height: number) => ({ left, top, width, height });
/** A tool bar of two targets, and below it one large panel at the left, two at the right and one over the whole width. */
const boxes = {
  clear: box(0, 0, 600, 50),
  push: box(600, 0, 300, 50),
  large: box(0, 50, 600, 400),
  upper: box(600, 50, 300, 200),
  lower: box(600, 250, 300, 200),
  wide: box(0, 450, 900, 200),
};
type Name = keyof typeof boxes;

test.each<[from: Name, key: string, to: Name | undefined]>([
  ['large', 'ArrowRight', 'upper'],
  ['large', 'ArrowUp', 'clear'],
  ['large', 'ArrowLeft', undefined],
  ['upper', 'ArrowDown', 'lower'],
  ['upper', 'ArrowUp', 'push'],
  ['lower', 'ArrowLeft', 'large'],
  ['push', 'ArrowLeft', 'clear'],
  ['wide', 'ArrowUp', 'lower'],
  ['wide', 'Tab', undefined],
])('from %s, %s leads to %s', (from, key, to) => {
  expect(findNextBox(key, boxes[from], Object.values(boxes))).toBe(to && boxes[to]);
});
