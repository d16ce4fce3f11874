import CameraStore from '../../stores/CameraStore';
import type { Camera } from '../../types/Camera';

/** The cameras that the live page leads through. */
export const getPageableCameras = (): readonly Camera[] =>
  CameraStore.getCameras(undefined, { disabled: true, archive: true }).filter(
    (camera) => camera.hasVideo() && !camera.isSearchOnly(),
  );
