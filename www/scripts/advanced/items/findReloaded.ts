import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { keyOf } from './keyOf';

/** The same map in a list that has been fetched again, since each log-in gives the maps other ids. */
export function findReloaded(map: RecorderMap, maps: readonly RecorderMap[]): RecorderMap | undefined {
  const key = keyOf(map);
  return maps.find((other) => keyOf(other) === key);
}
