import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';
import type { SearchItem } from './SearchActions';

/** What the page on which a search is set up begins with, and comes back to. */
export type InitialSearch = {
  start: Date;
  /** Whether the start is meant as the clock at the recorder shows it, and not as the one here does. */
  useServerTime?: boolean;
  items: readonly SearchItem[];
};

/** What is chosen for a search. */
class SearchSelectionActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  setInitialSearch({ useServerTime = false, ...search }: InitialSearch) {
    return { ...search, useServerTime };
  }

  /** Replaces all that is to be searched. */
  setItems(items: readonly SearchItem[]) {
    return items;
  }
}

const SearchSelectionActions = appFlux.createActions(SearchSelectionActionSet, 'SearchSelectionActions');
export default SearchSelectionActions;
