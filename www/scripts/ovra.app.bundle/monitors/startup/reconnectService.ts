import { hurry } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import { lacksLogin } from '../../stores/aggregators/Server';
import { getServiceStatus, isUnavailable } from '../../stores/aggregators/Service';
import { stateContainer } from '../../stores/container';
import { enableService } from '../../stores/container/service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';

/** The web services whose recorders the user wants, once they are listed. */
const awaited = new Set<KZWEB2.Service>();
appFlux.listenTo(ServiceActions.fetchServersSuccess, ({ service }) => {
  if (awaited.delete(service)) runLater(() => switchOnServers(service));
});
for (const end of [ServiceActions.disableService, ServiceActions.deleteService])
  appFlux.listenTo(end, (service) => void awaited.delete(service));

/**
 * Tries a web service anew, since the user wants it back or misses its recorders, and switches these on once they are listed. One
 * that was only lost comes back as it was.
 */
export function reconnectService(slug: string): void {
  const service = ServiceStore.getService(slug);
  if (!service) return;
  const status = getServiceStatus(service);
  const servers = ServerStore.getServersForService(service);
  if (status === ServiceConnectionState.connected && servers.length > 0) {
    switchOnServers(service);
    return;
  }
  const isLost = isUnavailable(service) && servers.some(ServerStore.isEnabled);
  if (!isLost) awaited.add(service);
  if (status !== ServiceConnectionState.connecting) stateContainer.dispatch(enableService(slug));
  hurry(slug);
}

/** Not those that are on: without a record of its calls, nobody would log in to them again. */
function switchOnServers(service: KZWEB2.Service): void {
  for (const server of ServerStore.getServersForService(service)) {
    if (!ServerStore.isEnabled(server) && !lacksLogin(server)) ServerActions.enableServer(server);
  }
}
