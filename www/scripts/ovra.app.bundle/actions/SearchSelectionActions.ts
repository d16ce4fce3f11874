import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';
import type { SearchItem } from './SearchActions';

/** What is chosen for a search. */
class SearchSelectionActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Replaces all that is to be searched. */
  setItems(items: readonly SearchItem[]) {
    return items;
  }
}

const SearchSelectionActions = appFlux.createActions(SearchSelectionActionSet, 'SearchSelectionActions');
export default SearchSelectionActions;
