import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { Camera } from '../types/Camera';

export type SearchItem = Camera | KZWEB2.AudioDevice;

/** What can happen to the search for recorded video. */
class SearchActionSet {
  getSearch(search: { items: readonly SearchItem[] }) {
    return search;
  }

  clearSearch() {
    return {};
  }
}

const SearchActions = appFlux.createActions(SearchActionSet, 'SearchActions');
export default SearchActions;
