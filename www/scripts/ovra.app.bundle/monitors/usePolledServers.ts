import type * as KZWEB2 from '../../api-v2';
import { useStores } from '../libs/useStores';
import APIFetchStore from '../stores/APIFetchStore';
import ServerStore from '../stores/ServerStore';
import { getServerKey } from '../types/StoreUtils';
import { isAskable } from '../utils/isAskable';

/**
 * Those of the selected recorders that can be asked now. After a pause or a dead spot they wait for their new log-in: until their
 * web service is found, somebody else may have its address.
 */
export const usePolledServers = (select: () => readonly KZWEB2.Server[]): KZWEB2.Server[] =>
  useOpenServers(() => select().filter((server) => !APIFetchStore.isRefreshing(getServerKey(server))));

/** The same, but also those that are waiting: for calls that would else begin anew for all of them at once. */
export function useOpenServers(select: () => readonly KZWEB2.Server[]): KZWEB2.Server[] {
  // Keys, since a recorder itself would count as changed with every call that begins or ends.
  const keys = useStores(() =>
    select()
      .filter(isAskable)
      .map((server) => getServerKey(server)),
  );
  return keys.flatMap((key) => ServerStore.getServerByKey(key) ?? []);
}
