import type { ListEntry } from '../ListEntry';

/** A record that is shown now: one of the list's own, or one below an open row. */
export type OpenRow = {
  /** Tells the row from all others: its key, after those of the rows that it lies below. */
  readonly id: string;
  readonly entry: ListEntry;
  /** 0 for the list's own rows. */
  readonly depth: number;
  /** The row's place among those that lie below the same one, from 1. */
  readonly position: number;
  readonly siblings: number;
  readonly isExpanded: boolean;
};

/** No key holds this character. */
const SEPARATOR = '\0';

/** Puts the rows of a list, and those below open ones at every depth, into one line. */
export function listOpenRows(
  items: readonly ListEntry[],
  isExpanded: (key: string) => boolean,
): readonly OpenRow[] {
  const rows: OpenRow[] = [];
  const timesSeen = new Map<string, number>();

  const add = (entries: readonly ListEntry[], depth: number, parentId: string) => {
    for (const [index, entry] of entries.entries()) {
      const path = parentId + entry.key;
      const repeats = timesSeen.get(path) ?? 0;
      timesSeen.set(path, repeats + 1);
      const id = repeats ? `${path}${SEPARATOR}${repeats}` : path;
      const isOpen = isExpanded(entry.key);
      rows.push({ id, entry, depth, position: index + 1, siblings: entries.length, isExpanded: isOpen });
      if (isOpen && entry.children) add(entry.children, depth + 1, `${id}${SEPARATOR}${SEPARATOR}`);
    }
  };
  add(items, 0, '');
  return rows;
}
