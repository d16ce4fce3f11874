import { Camera } from '../../api-v2/video/Camera';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { getSystem } from '../state/queries';
import { state } from '../state/state';

/** Whether a camera or a map still exists on its system. While that comes up again, its cameras count as they were listed last. */
export function isListed(item: Camera | RecorderMap): boolean {
  if (!(item instanceof Camera)) return state.maps.includes(item);
  const system = getSystem(item.server.id);
  return system !== undefined && (!system.loaded || system.cameras.includes(item.sourceCamera));
}
