import SearchActions from '../../actions/SearchActions';
import { openSetUpPage } from './openSetUpPage';
import { takeOverSearch } from './takeOverSearch';

/** Leads from a search of which nothing can be played to where the next one is set up: there is nothing to go back to. */
export function leaveSearch(): void {
  takeOverSearch();
  openSetUpPage();
  SearchActions.clearSearch(); // afterwards, or the page that shows it would stay on the way back
}
