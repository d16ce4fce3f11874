/*
 * Turns a choice in the selection menu into the tours to list. Recent and frequent tours come from
 * the grouping aggregators, the rest from the store, and the sort order is handed on to whichever
 * answers.
 */
import type * as KZWEB2 from '../../../api-v2';
import { ListItems, type ListOption, ListTypes } from '../../libs/ListTypes';
import type { ListSortType } from '../../libs/SortUtils';
import { frequentGroupedTours, recentGroupedTours } from '../../stores/aggregators/ListSelectionUtils';
import TourStore from '../../stores/TourStore';

/** The entries of the selection menu. */
export const TOUR_SELECTIONS: readonly ListOption[] = [ListItems.all, ListItems.recent, ListItems.frequent];

/**
 * Folders nest through children, while a plain tour has none, so checking children for undefined
 * tells the two apart.
 */
export type ListedFolder = { item: KZWEB2.TourFolder; path: string; children: readonly ListedTour[] };

/** A tour or a folder. */
export type ListedTour = ListedFolder | { item: KZWEB2.Tour; children?: undefined };

/** What there is for the user's choice. */
export function getTourList(selection: string, sort?: ListSortType): readonly ListedTour[] {
  switch (selection) {
    case ListTypes.recent:
      return recentGroupedTours(sort);
    case ListTypes.frequent:
      return frequentGroupedTours(sort);
    // Also reached by a selection that no case knows, which therefore lists the store's tours
    // rather than nothing.
    default:
      return TourStore.getSortedTours(sort);
  }
}
