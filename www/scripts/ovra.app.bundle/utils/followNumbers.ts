import type * as KZWEB2 from '../../api-v2';
import { getRecorders, type ListedRecorder } from '../../api-v2/server/listedRecorders';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { runLater } from '../libs/flux/runLater';
import ServiceStore from '../stores/ServiceStore';

/**
 * Looks whether a web service has numbered its recorders anew, as one does that has taken the place of another. Then all that is filed
 * under their ids goes with them, and the web service is connected to anew: whatever is open belongs to other recorders by now.
 * Gives whether that is so.
 */
export function followNumbers(service: KZWEB2.Service, listed: readonly ListedRecorder[] = []): boolean {
  const ids = ServiceStore.findRenumbered(service, listed);
  if (ids.size === 0) return false;
  const isInUse = ServiceStore.isEnabled(service);
  if (isInUse) ServiceActions.disableService(service);
  ServiceActions.renumberServers(service, ids);
  if (isInUse) ServiceActions.enableService.defer(service); // once all that was connected has ended
  return true;
}

appFlux.listenTo(ServiceActions.fetchServersSuccess, ({ service, servers }) => {
  const listed = getRecorders(servers);
  if (ServiceStore.findRenumbered(service, listed).size > 0) runLater(() => followNumbers(service, listed));
});
