import type * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import { getConnectedServers } from '../stores/aggregators/Server';

/**
 * Asks each of some recorders by itself, after a request for all of them has failed. One that has restarted knows its session no
 * longer, and then the request is refused for all. One that hangs holds it up, and counts as silent from now on.
 */
export function checkSessions(servers: readonly KZWEB2.Server[]): void {
  for (const server of getConnectedServers())
    if (servers.includes(server)) ServerActions.checkSession(server);
}
