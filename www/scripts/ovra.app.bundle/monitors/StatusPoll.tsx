import { steadyNow } from '@brinmoor/chain';
import { useEffect, useEffectEvent } from 'react';
import * as KZWEB2 from '../../api-v2';
import { getAccess } from '../../api-v2/permissions/rights';
import { groupBy } from '../../api-v2/util/groupBy';
import { fetchStatus } from '../actions/fetchStatus';
import ServerActions from '../actions/ServerActions';
import { Poll } from '../common/Poll';
import { runLater } from '../libs/flux/runLater';
import { UxConstants } from '../libs/UxConstants';
import { isSame, useStores } from '../libs/useStores';
import APIFetchStore from '../stores/APIFetchStore';
import { follow } from '../stores/aggregators/follow';
import { may } from '../stores/aggregators/may';
import SoftTriggerStore from '../stores/SoftTriggerStore';
import StatusStore from '../stores/StatusStore';
import { APIFetchState } from '../types/APIFetchState';
import { getServerKey, getTriggerKey } from '../types/StoreUtils';
import { usePolledServers } from './usePolledServers';

const { medium: POLL_INTERVAL, fast: SHORTEST_INTERVAL } = UxConstants.interval;

/** Milliseconds for which a trigger that has appeared waits for others that appear with it. */
const GATHERING_TIME = 100;

/** Milliseconds after which a request that has had no answer holds back the next one no longer. */
const PATIENCE = 30_000;

type Item = KZWEB2.Camera | KZWEB2.Trigger;

/** Asks each recorder how those of its cameras and soft triggers are doing that the screen shows. Draws nothing. */
export function StatusPoll() {
  const servers = usePolledServers(
    (server) => may('watch', server) && getAccess(follow(server)) !== 'locked',
  );
  const subscribed = groupBy(useStores(getSubscribedItems, isSame), ({ server }) => getServerKey(server));

  return servers.map((server) => {
    const key = getServerKey(server);
    const items = subscribed.get(key);
    return items && <RecorderPoll key={key} server={server} items={items} />;
  });
}

type RecorderPollProps = { server: KZWEB2.Server; items: readonly Item[] };

/** A trigger is asked for as soon as it appears: until then, nobody could say how it stands. */
function RecorderPoll({ server, items }: RecorderPollProps) {
  const triggers = items.filter((item) => item instanceof KZWEB2.Trigger);
  const askForNewOnes = useEffectEvent(() => {
    const known = inquiries.get(server)?.items ?? [];
    if (triggers.some((trigger) => !known.includes(trigger))) askForStatus(server, items);
  });
  const triggerKeys = triggers.map(getTriggerKey).join('\n');
  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows the triggers on the screen
  useEffect(() => {
    const next = (inquiries.get(server)?.time ?? 0) + SHORTEST_INTERVAL - steadyNow();
    const timer = setTimeout(askForNewOnes, Math.max(next, GATHERING_TIME));
    return () => clearTimeout(timer);
  }, [server, triggerKeys]);
  return <Poll action={pollStatus} args={[server, items]} interval={POLL_INTERVAL} />;
}

const getSubscribedItems = (): Item[] => [
  ...StatusStore.getCameraSubscriptions().map(({ item }) => item),
  ...SoftTriggerStore.getTriggerSubscriptions().map(({ trigger }) => trigger),
];

/** When each recorder was asked last, and for what. */
const inquiries = new WeakMap<KZWEB2.Server, { time: number; items: readonly Item[] }>();

/** A recorder that is slow to answer isn't asked a second time. */
function pollStatus(server: KZWEB2.Server, items: readonly Item[]): void {
  runLater(() => {
    const isAsked =
      APIFetchStore.getAPIFetchState(server, ServerActions.fetchStatus) === APIFetchState.started;
    if (isAsked && steadyNow() - (inquiries.get(server)?.time ?? 0) < PATIENCE) return;
    askForStatus(server, items);
  });
}

function askForStatus(server: KZWEB2.Server, items: readonly Item[]): void {
  inquiries.set(server, { time: steadyNow(), items });
  fetchStatus(server, items);
}
