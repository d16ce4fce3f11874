import { runLater } from '../libs/flux/runLater';
import { getListState } from '../stores/aggregators/lists';
import { getConnectedServers } from '../stores/aggregators/Server';
import { getServerKey } from '../types/StoreUtils';
import type { ListCall } from './askOnceMore';
import { isAskable } from './isAskable';

/** The lists that were asked for here, each with the session in which that was. */
const asked = new Set<string>();

/**
 * Asks for lists once more when the user looks at them for the first time since the log-in, whatever they hold: a recorder
 * that had just started may have sent half of them, and nobody else would find out.
 */
export const askAtFirstLook = (...calls: readonly ListCall[]): void =>
  runLater(() => {
    for (const server of getConnectedServers().filter(isAskable))
      for (const call of calls) {
        const list = [getServerKey(server), server.sessionId, call.id].join(' ');
        if (asked.has(list) || getListState(server, call) !== 'known') continue; // what isn't known is asked for anyway
        asked.add(list);
        call(server);
      }
  });
