import type * as KZWEB2 from '../../api-v2';
import { groupBy } from '../../api-v2/util/groupBy';
import { getServiceKey } from '../types/StoreUtils';

/** Recorders that one request can name. */
export type ServiceServers = { service: KZWEB2.Service; servers: readonly KZWEB2.Server[] };

/** Groups recorders by the web service behind which they stand. */
export function serviceMapServers(servers: readonly KZWEB2.Server[]): readonly ServiceServers[] {
  const groups = groupBy(servers, ({ service }) => getServiceKey(service));
  return [...groups.values()].flatMap((group) => {
    const [first] = group;
    return first ? { service: first.service, servers: group } : [];
  });
}
