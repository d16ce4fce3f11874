import { runLater } from '../libs/flux/runLater';
import { getListState } from '../stores/aggregators/lists';
import { getConnectedServers } from '../stores/aggregators/Server';
import { getServerKey } from '../types/StoreUtils';
import type { ListCall } from './askOnceMore';
import { isAskable } from './isAskable';

/** The session in which each list was last asked for here, by its recorder and call. */
const askedIn = new Map<string, string>();

/**
 * Asks for lists once more when the user looks at them for the first time since the log-in, whatever they hold: a recorder
 * that had just started may have sent half of them, and nobody else would find out.
 */
export const askAtFirstLook = (...calls: readonly ListCall[]): void =>
  runLater(() => {
    for (const server of getConnectedServers().filter(isAskable))
      for (const call of calls) {
        const list = `${getServerKey(server)} ${call.id}`;
        const isFirstLook = askedIn.get(list) !== server.sessionId;
        if (!isFirstLook || getListState(server, call) !== 'known') continue; // what isn't known is asked for anyway
        askedIn.set(list, server.sessionId);
        call(server);
      }
  });
