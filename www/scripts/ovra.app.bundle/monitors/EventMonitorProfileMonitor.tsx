import { noop } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import { unlessOutdated } from '../actions/outdatedCalls';
import { Poll } from '../common/Poll';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import { getServersFor } from '../stores/aggregators/Server';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import ServerStore from '../stores/ServerStore';
import { getServerKey } from '../types/StoreUtils';
import { usePolledServers } from './usePolledServers';

/** While a profile is active, asks the recorders again and again for their profiles. Draws nothing. */
export function EventMonitorProfileMonitor() {
  const isActive = useStores(() => EventMonitoringStore.getActiveProfileName() !== undefined);
  const servers = usePolledServers(() => (isActive ? getServersFor('monitor') : []));
  return servers.map((server) => (
    <Poll
      key={getServerKey(server)}
      action={refreshProfiles}
      args={[server]}
      interval={UxConstants.interval.slow}
    />
  ));
}

/** A recorder whose session has ended lists no profiles, and reports no error: those that are known would be lost. */
function refreshProfiles(server: KZWEB2.Server): void {
  const refresh = unlessOutdated(server, () => EventMonitoringActions.fetchProfiles.defer(server, noop));
  if (ServerStore.getLoginInfo(server)) server.notifyUse(({ success }) => success && refresh());
  else refresh();
}
