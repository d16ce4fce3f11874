import { sortBy } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import { getServerKey } from '../types/StoreUtils';
import ServerStore from './ServerStore';
import ServiceStore from './ServiceStore';

/**
 * What each recorder has listed, with the new list of one, in the order of the web services and their recorders. They answer in
 * another order at every start. Yet the pages of the live page should be the same ones, and so should what is shown where
 * only a name is known that several recorders have: there, the first one decides.
 *
 * @param lists by server key
 */
export function withListOf<List>(
  server: KZWEB2.Server,
  list: List,
  lists: Readonly<Record<string, List>>,
): Readonly<Record<string, List>> {
  const servers = ServiceStore.getServices().flatMap((service) => ServerStore.getServersForService(service));
  const keys = servers.map((listed) => getServerKey(listed));
  const entries = Object.entries({ ...lists, [getServerKey(server)]: list });
  return Object.fromEntries(sortBy(entries, [([key]) => keys.indexOf(key)]));
}
