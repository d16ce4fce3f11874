import * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import { type Item, may, type Right } from '../stores/aggregators/may';
import ServerStore from '../stores/ServerStore';
import { getServerKey } from '../types/StoreUtils';

/**
 * Rights come with a log-in: where the user is refused something, the log-ins behind that are replaced, since somebody may have
 * granted it meanwhile. What is refused for another reason, as a camera that can only be searched is, needs none. However often that is
 * asked for, each is replaced no more than once a minute.
 */
export function renewRights(right: Right, items: readonly Item[]): void {
  for (const key of new Set(items.map(serverKeyOf))) {
    const server = ServerStore.getServerByKey(key);
    if (server?.isLoggedIn() && !may(right, server)) ServerActions.checkSessionError.defer(server, false);
  }
}

function serverKeyOf(item: Item): string {
  if (item instanceof KZWEB2.Server) return getServerKey(item);
  return item instanceof KZWEB2.AudioDevice ? getServerKey(item.server) : item.serverKey;
}
