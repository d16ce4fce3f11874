import type * as KZWEB2 from '../../../api-v2';
import { isSettledList } from '../../actions/listings';
import ServiceActions from '../../actions/ServiceActions';
import { remember } from '../../libs/flux/remember';
import { MissingServer } from '../../types/MissingServer';
import { getServerKey, getServiceKey, isServerKeyForService } from '../../types/StoreUtils';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';

/**
 * The recorders in use that their web services list no more. One that may only be starting, as after a power cut, isn't missing yet.
 * Nor is one without a name, which earlier versions didn't store: nobody could tell which one is meant.
 */
export const getMissingServers = remember((): readonly MissingServer[] => {
  const { userData } = ServerStore.getState();
  const services = ServiceStore.getEnabledServices().filter((service) =>
    isSettledList(service, ServiceActions.fetchServers),
  );
  return ServerStore.getEnabledKeys().flatMap((key) => {
    const name = userData[key]?.listedName;
    const service = services.find((each) => isServerKeyForService(key, each));
    if (!name || !service || ServerStore.getServerByKey(key)) return [];
    return new MissingServer(service, name, key.slice(getServiceKey(service).length + 1, -1));
  });
});

/** A recorder that is listed or missing. */
export const findServer = (serverKey: string): KZWEB2.Server | undefined =>
  ServerStore.getServerByKey(serverKey) ??
  getMissingServers().find((server) => getServerKey(server) === serverKey);

/**
 * How many recorders a change of a web service concerns: those that the user finds in the list, or, while it has yet to tell which there
 * are, those that were known before.
 */
export function countServers(service: KZWEB2.Service): number {
  const listed = ServerStore.getServersForService(service).length;
  const isOwn = (key: string) => isServerKeyForService(key, service);
  if (listed > 0 && isSettledList(service, ServiceActions.fetchServers))
    return listed + getMissingServers().filter((server) => isOwn(getServerKey(server))).length;
  return Math.max(listed, Object.keys(ServerStore.getState().userData).filter(isOwn).length);
}
