import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { ownId } from './ownId';

/**
 * Whether two lists tell of the same map. Each log-in gives it another id, and where several systems share it, the first of those
 * that are connected answers for it. One of them may have another map of that number by itself: its name tells them apart.
 */
export const isSameMap = (one: RecorderMap, other: RecorderMap): boolean =>
  ownId(one.id) === ownId(other.id) &&
  (one.server?.id === other.server?.id ||
    (one.name === other.name &&
      one.servers.some(({ id }) => other.servers.some((server) => server.id === id))));
