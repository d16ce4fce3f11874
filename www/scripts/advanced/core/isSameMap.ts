import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { ownId } from './ownId';

/**
 * Whether two lists tell of the same map. Each log-in gives it another id, and where several systems share it, the first of those
 * that are connected answers for it.
 */
export const isSameMap = (one: RecorderMap, other: RecorderMap): boolean =>
  ownId(one.id) === ownId(other.id) &&
  one.servers.some(({ id }) => other.servers.some((server) => server.id === id));
