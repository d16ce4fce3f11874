import { cameraFormats } from '../../api-v2/head/mediaTypes';
import type { Camera } from '../../api-v2/video/Camera';
import { supportsWebSockets } from './supportsWebSockets';

/** Whether a camera offers anything that panels can show: single pictures, or a stream that only a socket brings. */
export const hasSupportedCameraFormats = (camera: Camera): boolean =>
  camera.supportsGetFrame() || (supportsWebSockets() && camera.formats.includes(cameraFormats.h264));
