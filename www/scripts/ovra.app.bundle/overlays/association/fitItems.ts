/** Pixels along the bar. Each button is at least as large as `AssociationBarItem.module.css` draws it. */
const BUTTON = { width: 64, height: 58 };
const OVERFLOW_BUTTON = 46;

/** Of three lines, in sizes of their font. */
const NAME = { width: 6, height: 3.5 };

type Bar = {
  /** In pixels. */
  length: number;
  isUpright: boolean;
  /** The size of the font in which the buttons bear names, in pixels. Without it they bear none. */
  nameSize?: number;
  /** How large its slots are drawn, compared with those of a bar with buttons. */
  scale?: number;
};

/** How many items a bar has room for, and whether there is some left that is only enough for the overflow button. */
export type Slots = { count: number; hasNarrowSlot: boolean };

/** @param itemCount of all items, since those that aren't shown now may be at any time */
export function fitSlots({ length, isUpright, nameSize = 0, scale = 1 }: Bar, itemCount: number): Slots {
  const size = isUpright
    ? BUTTON.height + NAME.height * nameSize
    : Math.max(BUTTON.width, Math.round(NAME.width * nameSize)); // browsers round the size of a font
  const room = length / scale;
  const count = Math.floor(room / size);
  return { count, hasNarrowSlot: count < itemCount && room - count * size >= OVERFLOW_BUTTON };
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
