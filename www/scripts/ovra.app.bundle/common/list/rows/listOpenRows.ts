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
  /** How many rows have the same key below the same row. */
  const repeats = new Map<string, number>();

  const add = (entries: readonly ListEntry[], depth: number, parentId: string) => {
    let position = 0;
    for (const entry of entries) {
      position += 1;
      const path = parentId + entry.key;
      const repeat = repeats.get(path) ?? 0;
      repeats.set(path, repeat + 1);
      const id = repeat ? `${path}${SEPARATOR}${repeat}` : path;
      const isOpen = isExpanded(entry.key);
      rows.push({ id, entry, depth, position, siblings: entries.length, isExpanded: isOpen });
      if (isOpen && entry.children) add(entry.children, depth + 1, `${id}${SEPARATOR}${SEPARATOR}`);
    }
  };
  add(items, 0, '');
  return rows;
}
