/*
 * A menu row that opens the details of its camera first, and then calls onTap so that the menu
 * closes.
 */
import { ContextMenuItem } from '../common/components/ContextMenuItem';
import type { Camera } from '../types/Camera';
import { openCameraDetails } from '../utils/openCameraDetails';
import type { ItemProps } from './ItemProps';

/** Leads to all that is known of a camera. */
export function CameraDetailsItem({ camera, onTap }: ItemProps & { camera: Camera }) {
  const open = () => {
    openCameraDetails(camera);
    onTap?.();
  };
  return <ContextMenuItem content={KZ._('Camera Details')} onTap={open} />;
}
