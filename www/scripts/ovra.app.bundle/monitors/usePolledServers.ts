import type * as KZWEB2 from '../../api-v2';
import { remember } from '../libs/flux/remember';
import { useStores } from '../libs/useStores';
import APIFetchStore from '../stores/APIFetchStore';
import { getConnectedServers } from '../stores/aggregators/Server';
import ServerStore from '../stores/ServerStore';
import { getServerKey } from '../types/StoreUtils';
import { isAskable } from '../utils/isAskable';

/**
 * The connected recorders that can be asked now. After a pause or a dead spot they wait for their new log-in: until their web
 * service is found, somebody else may have its address.
 */
export const getPolledServers = remember<readonly KZWEB2.Server[]>(() =>
  getConnectedServers().filter(
    (server) => isAskable(server) && !APIFetchStore.isRefreshing(getServerKey(server)),
  ),
);

/** Those of them that are wanted. */
export const usePolledServers = (isWanted: (server: KZWEB2.Server) => boolean): KZWEB2.Server[] =>
  useLiveServers(() => getPolledServers().filter(isWanted));

/** Draws the component again when others are selected, and not with every call that begins or ends. */
export function useLiveServers(select: () => readonly KZWEB2.Server[]): KZWEB2.Server[] {
  const keys = useStores(() => select().map((server) => getServerKey(server)));
  return keys.flatMap((key) => ServerStore.getServerByKey(key) ?? []);
}
