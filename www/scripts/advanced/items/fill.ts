import { mapItemTypes } from '../../api-v2/head/itemTypes';
import type { Camera } from '../../api-v2/video/Camera';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import type { SystemRecord } from '../core/records';
import type { Sort } from '../core/types';
import { getLoadedSystems } from '../state/queries';
import { may } from '../state/rights';
import { findCamera, findMap } from './find';
import { hasVideo } from './hasVideo';
import { inOrder } from './inOrder';
import { isMapListed } from './isMapListed';

/** The cameras with which a layout can be filled: those that have video, of systems that show theirs to the user. */
export function listFillable(order: Sort, systems: readonly SystemRecord[] = getLoadedSystems()): Camera[] {
  const compare = inOrder(order);
  return systems
    .filter(({ server }) => may('listCameras', server))
    .toSorted((one, other) => compare(one.server, other.server))
    .flatMap(({ cameras }) =>
      cameras.filter((camera) => may('watch', camera) && hasVideo(camera)).toSorted(compare),
    );
}

/** So many items of a list from a position on, and from its beginning after the last; none of them twice. */
export const takeAround = <Item>(items: readonly Item[], from: number, count: number): Item[] =>
  [...items.slice(from), ...items.slice(0, from)].slice(0, count);

/**
 * The cameras on a map, and the maps that belong to it and are linked there, in the order of the map's items. What the left
 * column hides isn't among them.
 */
export function contentsOf(map: RecorderMap): (Camera | RecorderMap)[] {
  return map.items.flatMap(({ id, serverId, type }) => {
    if (type === mapItemTypes.camera) {
      const camera = findCamera(serverId, id);
      return camera && may('watch', camera) ? camera : [];
    }
    const child = type === mapItemTypes.group ? findMap(id) : undefined;
    return child && `${child.parentId}` === `${map.id}` && isMapListed(child) ? child : [];
  });
}
