import { hurry } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import { lacksLogin } from '../../stores/aggregators/Server';
import { getServiceStatus } from '../../stores/aggregators/Service';
import { stateContainer } from '../../stores/container';
import { enableService } from '../../stores/container/service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';

/** The web services of which the user wants all recorders, once they are listed. */
const awaited = new Set<KZWEB2.Service>();
appFlux.listenTo(ServiceActions.fetchServersSuccess, ({ service }) => {
  if (awaited.delete(service)) runLater(() => switchOnServers(service));
});
for (const end of [ServiceActions.disableService, ServiceActions.deleteService])
  appFlux.listenTo(end, (service) => void awaited.delete(service));

/**
 * Tries a web service anew, since the user wants it back or misses its recorders. Those that they have in use come back with it, and the
 * others stay off. Where none is in use, they want all, which are switched on once they are listed.
 */
export function reconnectService(slug: string): void {
  const service = ServiceStore.getService(slug);
  if (!service) return;
  const status = getServiceStatus(service);
  const wantsAll = !ServerStore.hasEnabledServer(service);
  if (status === ServiceConnectionState.connected && ServerStore.getServersForService(service).length > 0) {
    if (wantsAll) switchOnServers(service);
    return;
  }
  if (wantsAll) awaited.add(service);
  if (status !== ServiceConnectionState.connecting) stateContainer.dispatch(enableService(slug));
  hurry(slug);
}

/** Not those that the list itself has switched on: without a record of its calls, nobody would log in to them again. */
function switchOnServers(service: KZWEB2.Service): void {
  for (const server of ServerStore.getServersForService(service)) {
    if (!ServerStore.isEnabled(server) && !lacksLogin(server)) ServerActions.enableServer(server);
  }
}
