import { steadyNow } from '@brinmoor/chain';
import { keepCallingEach } from '@brinmoor/chain/keepCallingEach';
import { getRestAfter } from '@brinmoor/chain/renewWhileShown';
import { askAs } from '@brinmoor/chain/wish';
import { useEffect, useRef } from 'react';
import type * as KZWEB2 from '../../api-v2';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import { unlessOutdated } from '../actions/outdatedCalls';
import { runLater } from '../libs/flux/runLater';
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
    if (!isOther || name === undefined) return;
    for (const server of listAsked()) {
      restUntil.delete(server);
      refreshProfiles(server);
    }
  }, [name]);
  return null;
}

const listAsked = () => getPolledServers().filter((server) => may('monitor', server));

/** Until when each recorder is not asked, by `steadyNow`: for ever while it has yet to answer. */
const restUntil = new WeakMap<KZWEB2.Server, number>();

/** A recorder whose session has ended lists no profiles, and reports no error: those that are known would be lost. */
function refreshProfiles(server: KZWEB2.Server): void {
  if (!getPolledServers().includes(server)) return; // not any more
  const refresh = unlessOutdated(server, () => runLater(() => fetchInTurn(server)));
  if (ServerStore.getLoginInfo(server)) server.notifyUse(({ success }) => success && refresh());
  else refresh();
}

/** With thousands of links, an answer may take longer than the time between two questions. */
function fetchInTurn(server: KZWEB2.Server): void {
  const askedAt = steadyNow();
  if (askedAt < (restUntil.get(server) ?? 0)) return;
  restUntil.set(server, Number.POSITIVE_INFINITY);
  const rest = ({ success }: KZWEB2.ResponseStatus) => {
    const now = steadyNow();
    restUntil.set(server, success ? now + getRestAfter(now - askedAt) : now);
  };
  askAs({ rank: 'renewal' }, () => EventMonitoringActions.fetchProfiles(server, rest));
}
