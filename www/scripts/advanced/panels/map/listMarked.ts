import { Trigger } from '../../../api-v2/events/Trigger';
import { mapItemTypes } from '../../../api-v2/head/itemTypes';
import { Camera } from '../../../api-v2/video/Camera';
import type { MapItemInfo } from '../../../api-v2/video/mapItems';
import type { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { findCamera, findMap, findTrigger } from '../../items/find';
import type { WatchedItem } from '../../items/StatusWatch';
import { getSystem } from '../../state/queries';
import { may } from '../../state/rights';

/** A place on a map, and what is there. */
export type Marked = { readonly info: MapItemInfo; readonly item: WatchedItem };

/** What each place has shown: it is named by a session, and this ends before the next one has listed the map anew. */
const found = new WeakMap<MapItemInfo, WatchedItem>();

/** What can be shown of a map at the moment, in its order: the systems may not have loaded all of it. */
export const listMarked = ({ items }: RecorderMap): Marked[] =>
  items.flatMap((info) => {
    const item = find(info) ?? keep(found.get(info));
    if (item) found.set(info, item);
    return item && !(item instanceof Camera && !may('watch', item)) ? { info, item } : [];
  });

function find({ type, serverId, id }: MapItemInfo): WatchedItem | undefined {
  if (type === mapItemTypes.camera) return findCamera(serverId, id);
  if (type === mapItemTypes.softTrigger) return findTrigger(serverId, id);
  return type === mapItemTypes.group ? findMap(id) : undefined;
}

/** A system that has lost its session keeps what it has listed, and one that was logged out has nothing. */
function keep(item: WatchedItem | undefined): WatchedItem | undefined {
  const system = item?.server && getSystem(item.server.id);
  if (!system) return undefined;
  if (item instanceof Camera) return system.cameras.find((camera) => camera === item);
  if (item instanceof Trigger) return system.triggers.find((trigger) => trigger === item);
  return system.cameras.length > 0 ? item : undefined;
}
