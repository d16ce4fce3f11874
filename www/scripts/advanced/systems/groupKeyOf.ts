import type { Group } from '../../api-v2/video/Group';
import { ownId } from '../core/ownId';
import { getServersList } from '../state/queries';

/** Tells a group from all others, also those of its name on other systems, and stays the same through log-ins. */
export function groupKeyOf({ id }: Group): string {
  const path = ownId(id);
  const owner = getServersList().find(({ sessionId }) => id === `${sessionId}_${path}`);
  return `${owner?.id}/${path}`;
}
