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
  /** A row that has these, if only an empty list, opens and closes. */
  readonly children?: readonly TreeRow<Item>[];
};

/** A row in its place. */
export type PlacedRow<Item = unknown> = {
  readonly row: TreeRow<Item>;
  /** The keys that lead to it: no other row has the same. */
  readonly path: string;
  /** From 1. */
  readonly level: number;
  readonly parent?: PlacedRow<Item>;
  readonly children: readonly PlacedRow<Item>[];
};

/** @param turned the paths of the rows that are no longer as they started, open or closed */
export const isOpen = ({ row, children, path }: PlacedRow, turned: ReadonlySet<string>): boolean =>
  children.length > 0 && !row.isLocked && turned.has(path) === (row.startsClosed === true);

/** Gives each row its place. Of two rows with one key, as bad lists bring them, the later gets a path of its own. */
export function placeRows<Item>(rows: readonly TreeRow<Item>[], parent?: PlacedRow<Item>): PlacedRow<Item>[] {
  const taken = new Set<string>();
  return rows.map((row) => {
    let path = `${parent?.path ?? ''}\n${row.key}`;
    while (taken.has(path)) path += '\t';
    taken.add(path);
    const children: PlacedRow<Item>[] = [];
    const placed = { row, path, level: (parent?.level ?? 0) + 1, parent, children };
    children.push(...placeRows(row.children ?? [], placed));
    return placed;
  });
}

/** All rows, each one before those below it. */
export const flatten = <Item>(rows: readonly PlacedRow<Item>[]): PlacedRow<Item>[] =>
  rows.flatMap((placed) => [placed, ...flatten(placed.children)]);
