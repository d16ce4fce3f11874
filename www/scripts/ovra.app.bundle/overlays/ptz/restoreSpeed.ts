import type * as KZWEB2 from '../../../api-v2';
import CameraActions from '../../actions/CameraActions';
import CameraStore from '../../stores/CameraStore';
import { ptzTypes } from '../../types/PtzTypes';

/**
 * Gives a camera, or a digital-PTZ view, the speed that the user has set for it. Nobody tells whether somebody else has changed
 * that since.
 */
export function restoreSpeed(camera: KZWEB2.Camera): void {
  if (!camera.ptz) return;
  const isMechanical = camera.ptzType === ptzTypes.standard;
  const speed = isMechanical ? CameraStore.getPtzSpeed(camera) : CameraStore.getDigitalPtzSpeed(camera);
  if (speed === undefined) return;
  const { setPtzSpeed, setDigitalPtzSpeed } = CameraActions;
  (isMechanical ? setPtzSpeed : setDigitalPtzSpeed).defer({ camera, speed });
}
