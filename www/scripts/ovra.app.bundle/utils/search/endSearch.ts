import SearchActions from '../../actions/SearchActions';
import type { PageType } from '../../libs/PageTypes';
import { takeOverSearch } from './takeOverSearch';

/** Ends the search, and has the next one set up from it. @param page on which the user has left it, if not the present one */
export function endSearch(page?: PageType): void {
  takeOverSearch(page);
  SearchActions.clearSearch();
}
