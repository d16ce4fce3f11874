import type { Moment } from '@brinmoor/recordings';
import { appFlux } from '../libs/appFlux';
import type { KeptItem } from '../types/SearchItem';
import type { StoredDocument } from '../types/StoredDocument';

/** Where a search is to begin. A number says how many milliseconds before now: nobody has chosen a start. */
export type SearchStart = Moment | number;

export type SearchDate = {
  start: SearchStart;
  /** Whether the user wants to read it by the clock of the recorder. */
  useServerTime: boolean;
};

/** What the page on which a search is set up begins with, and comes back to. */
export type InitialSearch = SearchDate & { items: readonly KeptItem[] };

/** What is chosen for a search. */
class SearchSelectionActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Without `useServerTime`, the clock of the device counts. */
  setInitialSearch(
    search: Omit<InitialSearch, 'useServerTime'> & { useServerTime?: boolean },
  ): InitialSearch {
    return { useServerTime: false, ...search };
  }

  /** Has the next search be set up from the present one, but for what the user has changed there since that began. */
  takeOverSearch(search: InitialSearch) {
    return search;
  }

  /** Takes back all changes since. */
  applyInitialSearch() {
    return {};
  }

  addItem(item: KeptItem) {
    return item;
  }

  removeItem(item: KeptItem) {
    return item;
  }

  /** Replaces all that is to be searched. */
  setItems(items: readonly KeptItem[]) {
    return items;
  }

  setSearchDate(date: SearchDate) {
    return date;
  }

  /** Puts what is chosen among the previous searches, with the start from which it is searched. */
  recordHistory(start: Moment) {
    return start;
  }

  clearHistory() {
    return {};
  }
}

const SearchSelectionActions = appFlux.createActions(SearchSelectionActionSet, 'SearchSelectionActions');
export default SearchSelectionActions;
