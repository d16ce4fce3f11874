import ClockStore from '../../stores/ClockStore';
import type { SearchItem } from '../../types/SearchItem';
import { startSearch } from './startSearch';

/** Those that are offered, in seconds. */
export const searchDurations = [60, 300, 900, 1800];

/**
 * Searches what a recorder has recorded in the last minutes.
 *
 * @param duration in seconds
 */
export function searchLast(duration: number, items: readonly SearchItem[]): void {
  const end = ClockStore.getNow(items[0]?.serverKey);
  const start = new Date(end.getTime() - duration * 1000);
  startSearch({ items, start, end, prefersRecorder: true });
}
