import { keepCallingEach } from '@brinmoor/chain/keepCallingEach';
import { noop } from 'es-toolkit';
import { useEffect, useRef } from 'react';
import type * as KZWEB2 from '../../api-v2';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import { unlessOutdated } from '../actions/outdatedCalls';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import { may } from '../stores/aggregators/may';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import ServerStore from '../stores/ServerStore';
import { getPolledServers } from '../utils/getPolledServers';

/** While a profile is active, asks the recorders again and again for their profiles, each in its turn. Draws nothing. */
export function EventMonitorProfileMonitor() {
  const name = useStores(EventMonitoringStore.getActiveProfileName);
  const isActive = useStores(() => !ApplicationStore.isAppPaused()) && name !== undefined;
  useEffect(
    () => (isActive ? keepCallingEach(listAsked, refreshProfiles, UxConstants.interval.slow) : undefined),
    [isActive],
  );
  // Each recorder tells of its own links. Where one has renamed the profile, those of the others would be missing until their turn.
  const lastName = useRef(name);
  useEffect(() => {
    const isOther = lastName.current !== undefined && name !== lastName.current;
    lastName.current = name;
    if (isOther && name !== undefined) for (const server of listAsked()) refreshProfiles(server);
  }, [name]);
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
