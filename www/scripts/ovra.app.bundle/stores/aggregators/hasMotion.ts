import { isStateCurrent, stateKeys } from '../../libs/stateReports';
import type { Camera } from '../../types/Camera';
import CameraStore from '../CameraStore';

/**
 * Whether something moves in front of a camera now. Nobody knows once its recorder has been silent for a while.
 * Lost video stays lost until the recorder tells otherwise, or panels would change with each late answer.
 */
export function hasMotion(camera: Camera): boolean {
  const { motion, instance } = CameraStore.getStatus(camera) ?? {};
  return motion === true && instance !== undefined && isStateCurrent(stateKeys.cameras(instance.server));
}
