import ApplicationActions from '../actions/ApplicationActions';
import type { PageType } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';

/**
 * Leads from a page that has nothing to show any more to the one before.
 *
 * @param otherwise leads on where there is none
 * @returns false where the user has left the page already
 */
export function giveWay(page: PageType, otherwise: () => void): boolean {
  // A page that was left is still drawn while the next one loads.
  if (ApplicationStore.getCurrentPageInfo().pageId !== page) return false;
  const previous = ApplicationStore.getPreviousPage();
  if (previous) ApplicationActions.changePage(previous);
  else otherwise();
  ApplicationActions.removePageFromHistory(page); // or the way back would lead here again
  return true;
}
