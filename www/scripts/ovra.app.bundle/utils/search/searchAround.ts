import type { SearchItem } from '../../types/SearchItem';
import { startSearch } from './startSearch';

/** What is searched on each side of an event, in milliseconds: enough to see how it came about. */
const SEARCH_TIME_BUFFER = 30_000;

/**
 * Searches what was recorded shortly before and after something has happened, of which only is known between which times that was.
 * Nothing else is played in its place.
 */
export function searchAround(items: readonly SearchItem[], from: Date, to = from): void {
  const start = new Date(from.getTime() - SEARCH_TIME_BUFFER);
  const end = new Date(to.getTime() + SEARCH_TIME_BUFFER);
  startSearch({ items, start, end, reach: 'within' });
}
