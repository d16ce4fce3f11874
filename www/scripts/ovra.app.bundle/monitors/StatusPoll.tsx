import type * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import { Poll } from '../common/Poll';
import { runLater } from '../libs/flux/runLater';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import APIFetchStore from '../stores/APIFetchStore';
import { getConnectedServersWithLive } from '../stores/aggregators/Server';
import ServerStore from '../stores/ServerStore';
import SoftTriggerStore from '../stores/SoftTriggerStore';
import StatusStore from '../stores/StatusStore';
import { APIFetchState } from '../types/APIFetchState';
import { getServerKey } from '../types/StoreUtils';
import { usePolledServers } from './usePolledServers';

const POLL_INTERVAL = UxConstants.interval.medium;

/** Milliseconds after which a request that has had no answer holds back the next one no longer. */
const PATIENCE = 30_000;

type Item = KZWEB2.Camera | KZWEB2.Trigger;

/** Asks each recorder how those of its cameras and soft triggers are doing that the screen shows. Draws nothing. */
export function StatusPoll() {
  const servers = usePolledServers(() => getConnectedServersWithLive().filter(isOpen));
  const subscribed = useStores([StatusStore, SoftTriggerStore], getSubscribedItems);

  return servers.map((server) => {
    const key = getServerKey(server);
    const items = subscribed.filter((item) => getServerKey(item.server) === key);
    return (
      <Poll
        key={key}
        action={pollStatus}
        args={[server, items]}
        enabled={items.length > 0}
        interval={POLL_INTERVAL}
      />
    );
  });
}

/** To this user: by a log-in that holds, or because the recorder wants none. */
const isOpen = (server: KZWEB2.Server) =>
  server.isPassthroughServer() || ServerStore.getLoginInfo(server) !== undefined;

const getSubscribedItems = (): Item[] => [
  ...StatusStore.getCameraSubscriptions().map(({ item }) => item),
  ...SoftTriggerStore.getTriggerSubscriptions().map(({ trigger }) => trigger),
];

/** When each recorder was asked last. */
const askedAt = new WeakMap<KZWEB2.Server, number>();

/** A recorder that is slow to answer isn't asked a second time. */
function pollStatus(server: KZWEB2.Server, items: readonly Item[]): void {
  runLater(() => {
    const isAsked =
      APIFetchStore.getAPIFetchState(server, ServerActions.fetchStatus) === APIFetchState.started;
    if (isAsked && performance.now() - (askedAt.get(server) ?? 0) < PATIENCE) return;
    askedAt.set(server, performance.now());
    ServerActions.fetchStatus(server, items);
  });
}
