import type * as KZWEB2 from '../../api-v2';
import { useStores } from '../libs/useStores';
import ServerStore from '../stores/ServerStore';
import { getServerKey } from '../types/StoreUtils';
import { isAskable } from '../utils/isAskable';

/** Those of the selected recorders that can be asked now. */
export function usePolledServers(select: () => readonly KZWEB2.Server[]): KZWEB2.Server[] {
  // Keys, since a recorder itself would count as changed with every call that begins or ends.
  const keys = useStores(() =>
    select()
      .filter(isAskable)
      .map((server) => getServerKey(server)),
  );
  return keys.flatMap((key) => ServerStore.getServerByKey(key) ?? []);
}
