import type * as KZWEB2 from '../../../api-v2';
import { groupBy } from '../../../api-v2/util/groupBy';
import { fetchStatus } from '../../actions/fetchStatus';
import { Poll } from '../../common/Poll';
import { runLater } from '../../libs/flux/runLater';
import { UxConstants } from '../../libs/UxConstants';
import { may } from '../../stores/aggregators/may';
import { getServerKey } from '../../types/StoreUtils';
import { getPolledServers } from '../../utils/getPolledServers';

/** Milliseconds between two questions at least: a phone that listened to sixty recorders at once would do nothing else. */
const DISTANCE = 250;

/**
 * Keeps up with the states of triggers that aren't on the screen, but may get there by their state: it asks one recorder after the
 * other. Draws nothing.
 */
export function StatesPoll({ triggers }: { triggers: readonly KZWEB2.Trigger[] }) {
  const byServer = groupBy(triggers, ({ server }) => getServerKey(server));
  const interval = Math.max(UxConstants.interval.medium / Math.max(byServer.size, 1), DISTANCE);
  return <Poll action={askNext} args={[byServer]} interval={interval} />;
}

let turn = 0;

/** Those that have yet to answer. One that is slow isn't asked a second time. */
const asked = new Set<KZWEB2.Server>();

function askNext(triggers: ReadonlyMap<string, readonly KZWEB2.Trigger[]>): void {
  runLater(() => {
    const servers = getPolledServers().filter(
      (server) => may('watch', server) && triggers.has(getServerKey(server)) && !asked.has(server),
    );
    const server = servers[turn++ % servers.length];
    if (!server) return;
    asked.add(server);
    void fetchStatus(server, triggers.get(getServerKey(server)) ?? []).then(() => asked.delete(server));
  });
}
