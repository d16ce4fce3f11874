import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What is chosen for a search. */
class SearchSelectionActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const SearchSelectionActions = appFlux.createActions(SearchSelectionActionSet, 'SearchSelectionActions');
export default SearchSelectionActions;
