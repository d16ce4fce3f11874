import type { Server } from '../../api-v2/Server';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import type { PanelItem } from '../core/records';
import { getSystem } from '../state/queries';
import { progressOf } from '../systems/progress';

/** Whether an item comes from a system, and is gone when the user has logged out there. Others may still have the same map. */
export function belongsTo(item: PanelItem, { id }: Server): boolean {
  if (item instanceof RecorderMap) {
    const others = item.servers.filter((other) => other.id !== id);
    return others.length < item.servers.length && !others.some(isInUse);
  }
  const source = 'camera' in item ? item.camera : item;
  return source !== null && 'server' in source && source.server?.id === id;
}

/** Whether the user has logged in to a system and not out again, though it may be away. */
function isInUse({ id }: Server): boolean {
  const system = getSystem(id);
  return system !== undefined && progressOf(system) !== 'idle';
}
