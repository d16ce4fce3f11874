import { expect, test } from 'vitest';
import { findNextRow } from './findNextRow';

const texts = ['Entrance', 'Loading Dock', 'Élan Hall', 'Exit'];

test.each([
  { key: 'ArrowDown', from: -1, to: 0 },
  { key: 'ArrowDown', from: 3, to: 0 },
  { key: 'ArrowUp', from: 0, to: 3 },
  { key: 'Home', from: 2, to: 0 },
  { key: 'End', from: 0, to: 3 },
  { key: 'e', from: 0, to: 2 },
  { key: 'E', from: 3, to: 0 },
  { key: 'é', from: 3, to: 0 },
  { key: 'x', from: 1, to: undefined },
  { key: 'Enter', from: 1, to: undefined },
])('$key leads from row $from to row $to', ({ key, from, to }) => {
  expect(findNextRow(texts, from, key)).toBe(to);
});
