import { orderBy, sortBy } from 'es-toolkit';
import type { ListSearchFilterOptions } from '../../actions/ListSearchPageActions';
import type { ListSearchEntry } from '../../libs/search/ListSearchEntry';
import { type Metadata, type MetadataItem, MetadataTypes } from '../../libs/search/Metadata';
import type { ListSearchSortOption } from '../../types/ListSearchSortOptions';

/** Milliseconds between two events that still count as one. */
const LONGEST_GAP = 1000;

/** What a search has found, but for what was recorded without a reason. */
export const listEntries = (metadata: Metadata | null): readonly ListSearchEntry[] =>
  metadata?.items.flatMap(listItemEntries) ?? [];

function listItemEntries({ events }: MetadataItem): ListSearchEntry[] {
  const entries: ListSearchEntry[] = [];
  /** Where the last entry of each source stands. A camera has its copies in the cloud beside it. */
  const lastPlaces = new Map<string, number>();
  for (const { source, activeFlag, start, end } of sortBy(events, [({ start }) => start.getTime()])) {
    if (activeFlag === MetadataTypes.freeRun) continue;
    if (!activeFlag) {
      lastPlaces.delete(source.key);
      continue;
    }
    const place = lastPlaces.get(source.key) ?? -1;
    const last = entries[place];
    if (last?.activeFlag === activeFlag && start.getTime() - last.end.getTime() <= LONGEST_GAP) {
      if (end > last.end) entries[place] = { ...last, end };
    } else {
      lastPlaces.set(source.key, entries.length);
      entries.push({ instance: source, activeFlag, start, end });
    }
  }
  return entries;
}

export const filterByType = (
  entries: readonly ListSearchEntry[],
  { motion, alarm }: ListSearchFilterOptions,
): readonly ListSearchEntry[] =>
  entries.filter(({ activeFlag }) => (activeFlag === MetadataTypes.alarm ? alarm : motion));

const MEASURES: Readonly<Record<ListSearchSortOption, (entry: ListSearchEntry) => number>> = {
  start: ({ start }) => start.getTime(),
  end: ({ end }) => end.getTime(),
  duration: ({ start, end }) => end.getTime() - start.getTime(),
  type: ({ activeFlag }) => activeFlag,
};

/** Of equal ones, the first stays the first in both directions. */
export const sortEntries = (
  entries: readonly ListSearchEntry[],
  option: ListSearchSortOption,
  isReversed: boolean,
): readonly ListSearchEntry[] => orderBy(entries, [MEASURES[option]], [isReversed ? 'desc' : 'asc']);
