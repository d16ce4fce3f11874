import ApplicationActions from '../../actions/ApplicationActions';
import { PageTypes } from '../../libs/PageTypes';

/** Opens the page on which a search is set up, above one that goes on until another begins: the way back leads to that. */
export function openSetUpPage(): void {
  ApplicationActions.removePageFromHistory(PageTypes.searchSelection); // where that one was set up
  ApplicationActions.changePage(PageTypes.searchSelection);
}
