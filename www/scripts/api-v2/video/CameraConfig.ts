import type { Camera } from './Camera';

/** Access to the settings that a camera has on its recorder. */
export class CameraConfig {
  constructor(readonly camera: Camera) {}
}
