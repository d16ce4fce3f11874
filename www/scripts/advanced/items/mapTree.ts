import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { state } from '../state/state';
import { isMapListed } from './isMapListed';
import { nest, ROOT } from './nest';

/** A map with those that belong to it. */
export type MapBranch = { readonly map: RecorderMap; readonly children: readonly MapBranch[] };

/** The maps that the user can see, each one below the map that it belongs to. One that lies below a hidden map is hidden. */
export function growMapTree(): MapBranch[] {
  const mapsIn = nest(state.maps);
  const grow = (maps: readonly RecorderMap[]): MapBranch[] =>
    maps.filter(isMapListed).map((map) => ({
      map,
      children: grow((mapsIn.get(`${map.id}`) ?? []).toSorted(byId)),
    }));
  return grow(mapsIn.get(ROOT) ?? []);
}

/** The same maps from the top of the tree to its end. */
export function listMapsInTree(branches: readonly MapBranch[] = growMapTree()): RecorderMap[] {
  return branches.flatMap(({ map, children }) => [map, ...listMapsInTree(children)]);
}

/** As texts, so that "12" comes before "3". */
const byId = (one: RecorderMap, other: RecorderMap): number =>
  `${one.id}` < `${other.id}` ? -1 : Number(`${one.id}` > `${other.id}`);
