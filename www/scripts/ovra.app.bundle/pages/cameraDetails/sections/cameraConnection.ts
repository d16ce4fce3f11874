/*
 * Tells the state of a camera's connection from its recorder entry and from whether it has video,
 * with a text for each state.
 */
import CameraStore from '../../../stores/CameraStore';
import { type Camera, recorderCameraOf } from '../../../types/Camera';

const CameraConnectionTypes = { connected: 1, loss: 2, disabled: 3 } as const;
type CameraConnectionType = (typeof CameraConnectionTypes)[keyof typeof CameraConnectionTypes];

/** Untranslated. */
export const CameraConnectionText: Record<CameraConnectionType, string> = {
  [CameraConnectionTypes.connected]: KZ.N_('Connected'),
  [CameraConnectionTypes.loss]: KZ.N_('Video Loss'),
  [CameraConnectionTypes.disabled]: KZ.N_('Disabled'),
};

export function getCameraConnection(camera: Camera): CameraConnectionType {
  const { connected, loss, disabled } = CameraConnectionTypes;
  // Comes first: a disabled camera counts as disabled whatever hasVideo says, and not as a loss.
  if (recorderCameraOf(camera)?.disabled) return disabled;
  return CameraStore.hasVideo(camera) ? connected : loss;
}
