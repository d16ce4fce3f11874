import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import { getServerStatus } from '../../stores/aggregators/Server';
import { isUnavailable } from '../../stores/aggregators/Service';
import store from '../../stores/container';
import { enableService } from '../../stores/container/service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { createLogin } from '../../utils/steps/createLogin';
import { chooseBestAddress } from '../../utils/steps/ServiceInitItems';
import { connectService, isBeingConnected } from './connectService';

/**
 * Tries a web service anew, since the user wants it back, and switches on its recorders once they are listed. One that
 * was only lost comes back as it was. The attempt outlives the page that it was asked for on.
 */
export function reconnectService(slug: string): void {
  const service = ServiceStore.getService(slug);
  if (!service) return;
  const inUse = ServerStore.getServersForService(service).filter(ServerStore.isEnabled);
  const isLost = inUse.length > 0 && isUnavailable(service);
  if (!isBeingConnected(service)) store.dispatch(enableService(slug));
  connectService(service, chooseBestAddress, () =>
    isLost ? inUse.forEach(logInAnew) : switchOnServers(service),
  );
}

/** The session may hold still, but only after a log-in is a recorder asked again for what it has failed to send. */
function logInAnew(server: KZWEB2.Server): void {
  ServerActions.performLogin(...createLogin(server));
}

/** Not those that are on: without a record of its calls, nobody would log in to them again. */
function switchOnServers(service: KZWEB2.Service): void {
  for (const server of ServerStore.getServersForService(service)) {
    const lacksLogin = getServerStatus(server) === ConnectionTypes.loginRequired;
    if (!ServerStore.isEnabled(server) && !lacksLogin) ServerActions.enableServer(server);
  }
}
