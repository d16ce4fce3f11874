import { mapItemTypes } from '../../../api-v2/head/itemTypes';
import type { MapItemInfo } from '../../../api-v2/video/mapItems';
import type { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { findCamera, findMap, findTrigger } from '../../items/find';
import type { WatchedItem } from '../../items/StatusWatch';

/** A place on a map, and what is there. */
export type Marked = { readonly info: MapItemInfo; readonly item: WatchedItem };

/** What can be shown of a map at the moment, in its order: the systems may not have loaded all of it. */
export const listMarked = ({ items }: RecorderMap): Marked[] =>
  items.flatMap((info) => {
    const item = find(info);
    return item ? { info, item } : [];
  });

function find({ type, serverId, id }: MapItemInfo): WatchedItem | undefined {
  if (type === mapItemTypes.softTrigger) return findTrigger(serverId, id);
  if (type === mapItemTypes.group) return findMap(id);
  const camera = type === mapItemTypes.camera ? findCamera(serverId, id) : undefined;
  return camera?.disabled ? undefined : camera;
}
