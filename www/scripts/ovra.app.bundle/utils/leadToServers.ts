import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';

const SERVER_PAGES = [
  PageTypes.servers,
  PageTypes.serversettingspage,
  PageTypes.serverAdd,
  PageTypes.serverDetails,
  PageTypes.serverDetailsLoginEdit,
];

/** Opens the page of recorders for a button of another page, to which "Back" leads from there. */
export function leadToServers(): void {
  // A page that was left is still drawn while the next one loads.
  if (ApplicationStore.getCurrentPageInfo().pageId === PageTypes.servers) return;
  // Where the user has come from one of them, the change of page would count as the way back to it.
  for (const page of SERVER_PAGES) ApplicationActions.removePageFromHistory(page);
  ServerActions.setIsMenuButton(false);
  ApplicationActions.changePage(PageTypes.servers);
}
