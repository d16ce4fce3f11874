import { keepCallingEach } from '@brinmoor/chain/keepCallingEach';
import { noop } from 'es-toolkit';
import { useEffect } from 'react';
import type * as KZWEB2 from '../../api-v2';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import { unlessOutdated } from '../actions/outdatedCalls';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import { may } from '../stores/aggregators/may';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import ServerStore from '../stores/ServerStore';
import { getPolledServers } from './usePolledServers';

/** While a profile is active, asks the recorders again and again for their profiles, each in its turn. Draws nothing. */
export function EventMonitorProfileMonitor() {
  const isActive = useStores(
    () => EventMonitoringStore.getActiveProfileName() !== undefined && !ApplicationStore.isAppPaused(),
  );
  useEffect(
    () => (isActive ? keepCallingEach(listAsked, refreshProfiles, UxConstants.interval.slow) : undefined),
    [isActive],
  );
  return null;
}

const listAsked = () => getPolledServers().filter((server) => may('monitor', server));

/** A recorder whose session has ended lists no profiles, and reports no error: those that are known would be lost. */
function refreshProfiles(server: KZWEB2.Server): void {
  if (!getPolledServers().includes(server)) return; // not any more
  const refresh = unlessOutdated(server, () => EventMonitoringActions.fetchProfiles.defer(server, noop));
  if (ServerStore.getLoginInfo(server)) server.notifyUse(({ success }) => success && refresh());
  else refresh();
}
