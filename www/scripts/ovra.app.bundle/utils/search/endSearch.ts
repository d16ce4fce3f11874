import SearchActions from '../../actions/SearchActions';
import type { PageType } from '../../libs/PageTypes';
import { takeOverSearch } from './takeOverSearch';

/** Ends the search, and has the next one set up from it. @param way over which the user had come to where they left it, if not the present one */
export function endSearch(way?: readonly PageType[]): void {
  takeOverSearch(way);
  SearchActions.clearSearch();
}
