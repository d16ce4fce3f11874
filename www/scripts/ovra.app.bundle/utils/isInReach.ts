import type * as KZWEB2 from '../../api-v2';
import ApplicationStore from '../stores/ApplicationStore';
import { getConnectedServers } from '../stores/aggregators/Server';

/**
 * Whether a door can be opened, or a trigger switched, at this very moment. Otherwise nothing is sent: it would wait for
 * the network, and arrive when nobody expects it any more.
 */
export const isInReach = (server: KZWEB2.Server): boolean =>
  !ApplicationStore.isAppOffline() &&
  !ApplicationStore.isAppPaused() &&
  getConnectedServers().includes(server);
