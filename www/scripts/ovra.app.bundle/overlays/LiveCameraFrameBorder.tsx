import { useStores } from '../libs/useStores';
import { hasMotion } from '../stores/aggregators/hasMotion';
import CameraStore from '../stores/CameraStore';
import type { Camera } from '../types/Camera';
import { FrameBorder } from './FrameBorder';
import { type FrameBorderColor, FrameBorderColors } from './FrameBorderColors';
import type { OverlayProps } from './OverlayProps';

/** A frame in the colour of what the camera reports. */
export function LiveCameraFrameBorder({ camera, children }: Partial<OverlayProps>) {
  const color = useStores(() => camera && getStatusColor(camera));
  return <FrameBorder color={color}>{children}</FrameBorder>;
}

/** Loss outweighs motion: a frozen picture must never pass for a live one. */
function getStatusColor(camera: Camera): FrameBorderColor | undefined {
  if (CameraStore.getStatus(camera)?.loss) return FrameBorderColors.loss;
  return hasMotion(camera) ? FrameBorderColors.motion : undefined;
}
