import { useStores } from '../libs/useStores';
import { useCameraStatus } from '../panels/useCameraStatus';
import CameraStore from '../stores/CameraStore';
import type { Camera } from '../types/Camera';
import { FrameBorder } from './FrameBorder';
import { type FrameBorderColor, FrameBorderColors } from './FrameBorderColors';
import type { OverlayProps } from './OverlayProps';

type LiveCameraFrameBorderProps = Partial<OverlayProps> & {
  /** Set in the scroll view, which sees to it by itself that the status of its cameras is polled. */
  isScrollView?: boolean;
};

/** A frame in the colour of what the camera reports. */
export function LiveCameraFrameBorder({ camera, isScrollView, children }: LiveCameraFrameBorderProps) {
  useCameraStatus(camera && !isScrollView ? [camera] : []);
  const color = useStores(() => camera && getStatusColor(camera));
  return <FrameBorder color={color}>{children}</FrameBorder>;
}

/** Loss outweighs motion: a frozen picture must never pass for a live one. */
function getStatusColor(camera: Camera): FrameBorderColor | undefined {
  const { loss, motion } = CameraStore.getStatus(camera) ?? {};
  if (loss) return FrameBorderColors.loss;
  return motion ? FrameBorderColors.motion : undefined;
}
