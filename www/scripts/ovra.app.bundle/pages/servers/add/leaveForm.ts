import { noop } from 'es-toolkit';
import * as KZWEB2 from '../../../../api-v2';
import ApplicationActions from '../../../actions/ApplicationActions';
import ServerActions from '../../../actions/ServerActions';
import { credentials } from '../../../libs/device/credentials';
import { OemContent } from '../../../libs/OemContent';
import { PageTypes } from '../../../libs/PageTypes';
import ApplicationStore from '../../../stores/ApplicationStore';
import { stateContainer } from '../../../stores/container';
import { addWebService } from '../../../stores/container/service';
import ServiceStore from '../../../stores/ServiceStore';
import { openServersPage } from '../../../utils/openServersPage';
import { CONTAINER_KEY } from '../../../utils/storage/container';
import { showAllServers } from '../list/showAllServers';
import { type AddServerData, toNewWebService } from './AddServerData';

/** Leads to the page of recorders, which shows how a new web service fares. */
export function leaveForm(): void {
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  // A newcomer has seen no other page yet, and finds the menu there.
  if (pageId === PageTypes.serverStartPage) ServerActions.setIsMenuButton(true);
  openServersPage();
  ApplicationActions.removePageFromHistory(pageId);
}

/** The only recorder that was found is the one that the user wants, also where the web service has got a second one since. */
function enableOnlyServer({ serverList }: AddServerData): void {
  const [server, ...others] = serverList ?? [];
  const service = ServiceStore.getServices().at(-1);
  if (server && others.length === 0 && service)
    ServerActions.enableServer(new KZWEB2.Server(service, server.name, server.id));
}

/** Adds the web service and leaves the page, unless `signal` is aborted first. Both happen at once, or neither. */
export async function addAndLeaveForm(data: AddServerData, signal: AbortSignal): Promise<void> {
  const options = toNewWebService(data);
  // The password first: the vault takes its time, and the application may end at any moment.
  const id = !signal.aborted && options.password && credentials.keep(CONTAINER_KEY, options.password);
  if (id) await credentials.settled();
  if (signal.aborted) return;
  stateContainer.dispatch(addWebService(options, data.found));
  enableOnlyServer(data);
  if (id && !credentials.isSaved(id)) import('../warnIfUnsaved').then((late) => late.warnIfUnsaved(id), noop); // hardly ever
  showAllServers();
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  const isTrial = pageId === PageTypes.serverStartPage && data.url === OemContent.demo.url;
  // Whoever tries the demo wants to see its cameras, and not how it is doing. Of several recorders they choose first.
  if (isTrial && data.serverList?.length === 1) ApplicationActions.changePage(PageTypes.live);
  else leaveForm();
}
