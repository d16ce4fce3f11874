/** Pixels along the bar. Each button is as wide, and with a name as high, as `AssociationBar.module.css` draws it. */
const BUTTON_WIDTH = 64;
const BUTTON_HEIGHT = { labelled: 96, plain: 58 };
const OVERFLOW_BUTTON = 46;

type Bar = {
  /** In pixels. */
  length: number;
  isUpright: boolean;
  hasLabels: boolean;
};

/** How many items a bar has room for, and whether there is some left that is only enough for the overflow button. */
export type Slots = { count: number; hasNarrowSlot: boolean };

/** @param itemCount of all items, since those that aren't shown now may be at any time */
export function fitSlots({ length, isUpright, hasLabels }: Bar, itemCount: number): Slots {
  const size = isUpright ? BUTTON_HEIGHT[hasLabels ? 'labelled' : 'plain'] : BUTTON_WIDTH;
  const count = Math.floor(length / size);
  return { count, hasNarrowSlot: count < itemCount && length - count * size >= OVERFLOW_BUTTON };
}

/** Parts items into those on the bar and those in its menu, whose button needs a slot as well. */
export function splitItems<Item>(
  items: readonly Item[],
  { count, hasNarrowSlot }: Slots,
): { shown: readonly Item[]; overflow: readonly Item[] } {
  if (items.length <= count) return { shown: items, overflow: [] };
  const shownCount = hasNarrowSlot ? count : count - 1;
  // Without any slot there is no room for the button of the menu either.
  if (shownCount < 0) return { shown: [], overflow: [] };
  return { shown: items.slice(0, shownCount), overflow: items.slice(shownCount) };
}
