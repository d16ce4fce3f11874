import * as KZWEB2 from '../../../api-v2';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import type { Camera } from '../../types/Camera';
import { digitalPtzTypes, ptzTypes } from '../../types/PtzTypes';

const { dewarp, panorama, dualView } = digitalPtzTypes;

/** Whether the pictures of a fisheye lens can be straightened. A movable rectangle alone doesn't count. */
export const hasDigitalPtzType = (camera: Camera): boolean =>
  [dewarp, panorama, dualView].some((type) => camera.getDigitalPtzTypes().includes(type));

/** Whether it is a straightened view itself. */
export const isDigitalPtz = (camera: Camera): boolean =>
  camera.getPtzType() === ptzTypes.digital && hasDigitalPtzType(camera);

export const isMechanicalPtz = (camera: Camera): boolean => camera.getPtzType() === ptzTypes.standard;

/** Whether a source is a camera that this device can show: every device shows JPEG, and what a cloud archive sends. */
export const videoSupported = (source: unknown): boolean =>
  source instanceof KZWEB2.Camera ? source.supportsGetFrame() : source instanceof ArchiveCamera;
