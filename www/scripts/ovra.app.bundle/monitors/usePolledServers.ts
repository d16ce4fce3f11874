import type * as KZWEB2 from '../../api-v2';
import { useStores } from '../libs/useStores';
import ServerStore from '../stores/ServerStore';
import { getServerKey } from '../types/StoreUtils';
import { getPolledServers } from '../utils/getPolledServers';

/** The recorders that can be asked now, and are wanted. */
export const usePolledServers = (isWanted: (server: KZWEB2.Server) => boolean): KZWEB2.Server[] =>
  useLiveServers(() => getPolledServers().filter(isWanted));

/** Draws the component again when others are selected, and not with every call that begins or ends. */
export function useLiveServers(select: () => readonly KZWEB2.Server[]): KZWEB2.Server[] {
  const keys = useStores(() => select().map((server) => getServerKey(server)));
  return keys.flatMap((key) => ServerStore.getServerByKey(key) ?? []);
}
