import { cameraFormats } from '../../api-v2/head/mediaTypes';
import type { Camera } from '../../api-v2/video/Camera';
import { isView } from '../items/isView';
import { state } from '../state/state';
import type { Size } from './letterbox';

/** How large a panel must be, measured by the camera's picture as it is cut to the panel's shape. */
const RESOLUTION_THRESHHOLD = 0.5;

/** Whether a panel is worth the decoding of a camera's H.264. */
export function shouldUseH264(camera: Camera, panel: Size): boolean {
  const { resolution } = camera;
  if (
    !state.localStorageInfo.settings.videoPanel.useSoftwareDecoding ||
    camera.nativeDecodingFailed ||
    isView(camera) ||
    !camera.formats.includes(cameraFormats.h264) ||
    !resolution
  ) {
    return false;
  }
  const shape = panel.width / panel.height;
  const isNarrow = shape < resolution.width / resolution.height;
  const width = isNarrow ? Math.round(resolution.height * shape) : resolution.width;
  const height = isNarrow ? resolution.height : Math.round(resolution.width / shape);
  return width * RESOLUTION_THRESHHOLD <= panel.width && height * RESOLUTION_THRESHHOLD <= panel.height;
}
