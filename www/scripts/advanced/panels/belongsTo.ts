import type { Server } from '../../api-v2/Server';
import type { PanelItem } from '../core/records';

/** Whether an item comes from a system, and is gone when the user has logged out there. */
export function belongsTo(item: PanelItem, { id }: Server): boolean {
  const source = 'camera' in item ? item.camera : item;
  return source !== null && 'server' in source && source.server?.id === id;
}
