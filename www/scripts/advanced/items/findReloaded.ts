import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { isSameMap } from '../core/isSameMap';

/** The same map in a list that has been fetched again. */
export const findReloaded = (map: RecorderMap, maps: readonly RecorderMap[]): RecorderMap | undefined =>
  maps.find((other) => isSameMap(map, other));
