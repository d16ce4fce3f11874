import type * as KZWEB2 from '../../api-v2';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import { withServerAggregator } from '../stores/aggregators/Server';
import { isCutOff } from '../stores/aggregators/Service';
import ServerStore from '../stores/ServerStore';
import { getServerKey } from '../types/StoreUtils';
import { lacksExternalLogin } from '../utils/steps/externalLogin';

/**
 * Those of the selected recorders that can be asked now. After a pause the others wait for the new log-in to their
 * web service: its refusal would pass for the end of their sessions. One that is cut off gets no log-in to wait for.
 */
export function usePolledServers(select: () => readonly KZWEB2.Server[]): KZWEB2.Server[] {
  // Keys, since a recorder itself would count as changed with every call that begins or ends.
  const keys = useStores(withServerAggregator([ApplicationStore]), () =>
    select()
      .filter(({ service }) => !lacksExternalLogin(service) || isCutOff(service))
      .map((server) => getServerKey(server)),
  );
  return keys.flatMap((key) => ServerStore.getServerByKey(key) ?? []);
}
