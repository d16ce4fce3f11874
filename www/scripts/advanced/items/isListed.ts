import type { Camera } from '../../api-v2/video/Camera';
import { getSystem } from '../state/queries';

/** Whether a camera still exists on its system. While that comes up again, it counts as it was listed last. */
export function isListed({ sourceCamera }: Camera): boolean {
  const system = getSystem(sourceCamera.server.id);
  return !system?.loaded || system.cameras.includes(sourceCamera);
}
