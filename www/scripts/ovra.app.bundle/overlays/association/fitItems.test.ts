/*
 * Checks how many items a bar shows and how many go to its menu, by passing the slots from
 * `fitSlots` on to `splitItems`.
 */
import { range } from 'es-toolkit';
import { expect, test } from 'vitest';
import { fitSlots, splitItems } from './fitItems';

/**
 * Six times this size is 64.0002, rounded to 64. Unrounded, 320 pixels would hold only four slots
 * instead of five.
 */
const horizontal = { isUpright: false, nameSize: 10.6667 };

// At 300 pixels, four slots leave 44, too few for the menu's 46, so it takes the fourth slot and
// three items remain. At 305, the 49 left are enough and four remain. At 40, not even the menu
// fits.
test.each([
  { bar: { ...horizontal, length: 300 }, all: 6, active: 6, shown: 3, overflow: 3 },
  { bar: { ...horizontal, length: 305 }, all: 6, active: 6, shown: 4, overflow: 2 },
  { bar: { ...horizontal, length: 302 }, all: 5, active: 5, shown: 4, overflow: 1 },
  { bar: { ...horizontal, length: 400 }, all: 6, active: 6, shown: 6, overflow: 0 },
  { bar: { ...horizontal, length: 320 }, all: 5, active: 5, shown: 5, overflow: 0 },
  { bar: { ...horizontal, length: 390, nameSize: 21.3333 }, all: 6, active: 6, shown: 2, overflow: 4 },
  { bar: { ...horizontal, length: 240 }, all: 5, active: 2, shown: 2, overflow: 0 },
  { bar: { ...horizontal, length: 240 }, all: 5, active: 4, shown: 3, overflow: 1 },
  { bar: { length: 400, isUpright: true, nameSize: 10.6667 }, all: 6, active: 6, shown: 3, overflow: 3 },
  { bar: { length: 400, isUpright: true }, all: 7, active: 7, shown: 6, overflow: 1 },
  { bar: { length: 150, isUpright: false, scale: 0.5 }, all: 5, active: 5, shown: 3, overflow: 2 },
  { bar: { length: 150, isUpright: false, scale: 0.5 }, all: 5, active: 4, shown: 4, overflow: 0 },
  { bar: { ...horizontal, length: 50 }, all: 3, active: 3, shown: 0, overflow: 3 },
  { bar: { ...horizontal, length: 40 }, all: 3, active: 3, shown: 0, overflow: 0 },
])(
  '$bar has room for $shown of $active items, and $overflow for its menu',
  ({ bar, all, active, ...fit }) => {
    const { shown, overflow } = splitItems(range(active), fitSlots(bar, all));
    expect({ shown: shown.length, overflow: overflow.length }).toEqual(fit);
  },
);
