import { appFlux } from '../libs/appFlux';
import type { KeptItem } from '../types/SearchItem';
import type { StoredDocument } from '../types/StoredDocument';

export type SearchDate = {
  /** An instant, or with `useServerTime` a date whose fields on the device's clock are those of the recorder's. */
  start: Date;
  useServerTime: boolean;
};

/** What the page on which a search is set up begins with, and comes back to. */
export type InitialSearch = SearchDate & { items: readonly KeptItem[] };

/** Without `useServerTime`, the device's own time counts. */
type Given<Type extends SearchDate> = Omit<Type, 'useServerTime'> & { useServerTime?: boolean };

/** What is chosen for a search. */
class SearchSelectionActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  setInitialSearch({ useServerTime = false, ...search }: Given<InitialSearch>): InitialSearch {
    return { ...search, useServerTime };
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

  setSearchDate({ start, useServerTime = false }: Given<SearchDate>): SearchDate {
    return { start, useServerTime };
  }

  /** Puts what is chosen among the previous searches. */
  recordHistory() {
    return {};
  }

  clearHistory() {
    return {};
  }
}

const SearchSelectionActions = appFlux.createActions(SearchSelectionActionSet, 'SearchSelectionActions');
export default SearchSelectionActions;
