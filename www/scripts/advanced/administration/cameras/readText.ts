import type { ResponseStatus } from '../../../api-v2/ResponseStatus';
import type { Camera } from '../../../api-v2/video/Camera';
import type { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import { publish } from '../../core/bus';

/** Reads what on-screen text a camera has now, and lets everybody hear of it who shows the camera. */
export function readText(
  camera: Camera,
  callback?: (status: ResponseStatus, osd?: CameraOsdInfo) => void,
): void {
  camera.config.getOsdInfo((status, osd) => {
    callback?.(status, osd);
    if (status.success && osd) publish('cameraOsdRetrieved', osd, camera);
  }, true);
}
