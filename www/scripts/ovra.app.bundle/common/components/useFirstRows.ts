import { useDeferredValue } from 'react';

/** More than a phone or a tablet shows at once. */
const SCREENFUL = 30;

/**
 * Lets a list of hundreds open as quickly as a short one: with the rows that are seen at first. The others follow once
 * these have been drawn.
 * @param chosen the index of the row that the list scrolls to, or -1
 */
export function useFirstRows<Row>(rows: readonly Row[], chosen = -1, isOpen = true): readonly Row[] {
  const first = Math.max(chosen, 0) + SCREENFUL;
  const hasMore = isOpen && rows.length > first;
  const isRestWanted = useDeferredValue(hasMore, false);
  return hasMore && !isRestWanted ? rows.slice(0, first) : rows;
}
