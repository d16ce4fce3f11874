import ApplicationActions from '../../actions/ApplicationActions';
import SearchActions from '../../actions/SearchActions';
import { PageTypes } from '../../libs/PageTypes';
import { takeOverSearch } from './takeOverSearch';

/** Leads from a search of which nothing can be played to where the next one is set up: there is nothing to go back to. */
export function leaveSearch(): void {
  takeOverSearch();
  SearchActions.clearSearch();
  ApplicationActions.removePageFromHistory(PageTypes.search);
  ApplicationActions.changePage(PageTypes.searchSelection);
}
