import ApplicationActions from '../../actions/ApplicationActions';
import { PageTypes } from '../../libs/PageTypes';
import { endSearch } from './endSearch';

/** Leads from a search of which nothing can be played to where the next one is set up: there is nothing to go back to. */
export function leaveSearch(): void {
  endSearch();
  ApplicationActions.removePageFromHistory(PageTypes.search);
  ApplicationActions.changePage(PageTypes.searchSelection);
}
