import ApplicationActions from '../actions/ApplicationActions';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';

/** Leads to the page of recorders; to that of the settings where the user has come from there. */
export function openServersPage(): void {
  const { servers, serversettingspage } = PageTypes;
  const { pageHistory } = ApplicationStore.getState();
  ApplicationActions.changePage(pageHistory.includes(serversettingspage) ? serversettingspage : servers);
}
