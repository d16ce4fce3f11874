import SearchSelectionActions from '../actions/SearchSelectionActions';
import { createDocumentStore } from './createDocumentStore';

/** What is chosen for a search. */
const SearchSelectionStore = createDocumentStore(
  'SearchSelectionStore',
  'searchSelection',
  SearchSelectionActions.loadStorageData,
);
export default SearchSelectionStore;
