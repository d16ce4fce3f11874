import type { SearchItem } from '../../types/SearchItem';
import { startSearch } from './startSearch';

/** What is searched on each side of an event, in milliseconds: enough to see how it came about. */
const SEARCH_TIME_BUFFER = 30_000;

/** Searches what was recorded shortly before and after a moment. Nothing else is played in its place. */
export function searchAround(items: readonly SearchItem[], time: Date): void {
  const start = new Date(time.getTime() - SEARCH_TIME_BUFFER);
  const end = new Date(time.getTime() + SEARCH_TIME_BUFFER);
  startSearch({ items, start, end, reach: 'within' });
}
