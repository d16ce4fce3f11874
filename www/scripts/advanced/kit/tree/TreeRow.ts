import type { Cargo } from '../drag/Cargo';
import type { GlyphName } from '../glyph';

/** One row of a tree, with the rows below it. Names and descriptions are texts of any length. */
export type TreeRow<Item = unknown> = {
  /** Tells the row apart from those beside it, and stays the same when the tree is drawn anew. */
  readonly key: string;
  readonly name: string;
  /** What the row stands for, so that whoever finds its element finds it. */
  readonly item?: Item;
  readonly picture?: GlyphName;
  /** Stands behind the name, in small. */
  readonly note?: string;
  /** Says more of the row, as a tool tip. */
  readonly description?: string;
  /** The element's id and classes, for style sheets and for scripts of host pages. */
  readonly id?: string;
  readonly look?: string;
  /** Whether the box before the name has a tick; `mixed` where only some of the rows below have one. */
  readonly tick?: 'true' | 'false' | 'mixed';
  /** What a click on the box does, and the space bar, where that is something else than choosing the row. */
  readonly onTick?: () => void;
  /** The box can't be changed, but the row can be chosen. */
  readonly isTickLocked?: boolean;
  /** Nothing happens when it is chosen. */
  readonly isDisabled?: boolean;
  /** What is below it stays hidden, also where the user had opened it. */
  readonly isLocked?: boolean;
  /** What is below it is hidden until the user opens it. */
  readonly startsClosed?: boolean;
  /** The row is marked while one of these is among the tree's marks. */
  readonly marks?: readonly string[];
  /** What is dragged with it, or picked up with the space bar. */
  readonly cargo?: Cargo;
  /** What a click does; so do the Enter key and a tap. */
  readonly onClick?: () => void;
  /** What a double click does; so do the Enter key and a tap. */
  readonly onOpen?: () => void;
  /**
   * A row that has these, if only an empty list, opens and closes. Whoever has thousands of rows gives a function for each branch: the
   * tree calls some of them in each task.
   */
  readonly children?: readonly TreeRow<Item>[] | (() => readonly TreeRow<Item>[]);
};

/** A row in its place. It stays the same object as long as there is a row in that place. */
export type PlacedRow<Item = unknown> = {
  row: TreeRow<Item>;
  /** The keys that lead to it: no other row has the same. */
  readonly path: string;
  /** From 1. */
  readonly level: number;
  readonly parent: PlacedRow<Item> | undefined;
  children: readonly PlacedRow<Item>[];
  /** Whether it has to be drawn anew, or any row below it. */
  isStale: boolean;
  /** Where it was drawn last. */
  element: HTMLElement | undefined;
};

/** @param turned the paths of the rows that are no longer as they started, open or closed */
export const isOpen = ({ row, children, path }: PlacedRow, turned: ReadonlySet<string>): boolean =>
  children.length > 0 && !row.isLocked && turned.has(path) === (row.startsClosed === true);

/** So many rows are listed in one task, which takes some milliseconds, also where all of them have other places then. */
const MOST_LISTED = 500;

/** Has a row drawn anew. That takes those around it, and none beside it. */
export function renew(placed: PlacedRow | undefined): void {
  for (let around = placed; around; around = around.parent) around.isStale = true;
}

/**
 * Gives each row its place. Of two rows with one key, as bad lists bring them, the later gets a path of its own.
 * @param before the rows that stood there. Those that say the same as before aren't drawn anew
 * @param unlisted takes the rows whose children `listSome` has to ask for
 */
export function placeRows<Item>(
  rows: readonly TreeRow<Item>[],
  before: readonly PlacedRow<Item>[],
  unlisted: Set<PlacedRow<Item>>,
  parent?: PlacedRow<Item>,
): readonly PlacedRow<Item>[] {
  const areSame =
    rows.length === before.length && rows.every(({ key }, index) => key === before[index]?.row.key);
  if (areSame) {
    for (const [index, placed] of before.entries()) update(placed, rows[index] ?? placed.row, unlisted);
    return before;
  }
  renew(parent);
  const known = new Map(before.map((placed) => [placed.path, placed]));
  const taken = new Set<string>();
  return rows.map((row) => {
    let path = `${parent?.path ?? ''}\n${row.key}`;
    while (taken.has(path)) path += '\t';
    taken.add(path);
    const level = (parent?.level ?? 0) + 1;
    const placed = known.get(path) ?? {
      row,
      path,
      level,
      parent,
      children: [],
      isStale: true,
      element: undefined,
    };
    update(placed, row, unlisted);
    return placed;
  });
}

function update<Item>(placed: PlacedRow<Item>, row: TreeRow<Item>, unlisted: Set<PlacedRow<Item>>): void {
  if (!isDrawnAlike(placed.row, row)) renew(placed);
  placed.row = row;
  const { children = [] } = row;
  if (typeof children === 'function') unlisted.add(placed);
  else placed.children = placeRows(children, placed.children, unlisted, placed);
}

/** Lists what is below some of these rows, and takes them out. Whoever waits longest is the first. */
export function listSome<Item>(unlisted: Set<PlacedRow<Item>>): void {
  let listed = 0;
  for (const placed of unlisted) {
    if (listed >= MOST_LISTED) return;
    unlisted.delete(placed);
    const { children } = placed.row;
    if (typeof children !== 'function') continue;
    placed.children = placeRows(children(), placed.children, unlisted, placed);
    listed += flatten(placed.children).length;
  }
}

/** What is asked of a row only when the user does something, such as its cargo, isn't drawn. */
const drawn = [
  'name',
  'picture',
  'note',
  'description',
  'id',
  'look',
  'tick',
  'isTickLocked',
  'isDisabled',
  'isLocked',
  'startsClosed',
] as const satisfies readonly (keyof TreeRow)[];

const isDrawnAlike = (one: TreeRow, other: TreeRow): boolean =>
  drawn.every((member) => one[member] === other[member]) &&
  !one.onTick === !other.onTick &&
  !one.children === !other.children &&
  one.marks?.length === other.marks?.length &&
  (one.marks ?? []).every((mark, index) => mark === other.marks?.[index]);

/** All rows, each one before those below it. */
export function flatten<Item>(
  rows: readonly PlacedRow<Item>[],
  hasChildren: (placed: PlacedRow<Item>) => boolean = () => true,
): PlacedRow<Item>[] {
  const all: PlacedRow<Item>[] = [];
  const add = (some: readonly PlacedRow<Item>[]) => {
    for (const placed of some) {
      all.push(placed);
      if (hasChildren(placed)) add(placed.children);
    }
  };
  add(rows);
  return all;
}
