/*
 * Draws a tool bar item whose tap opens the details of the given camera.
 */
import { Icons } from '../../common/icons/Icons';
import type { Camera } from '../../types/Camera';
import { openCameraDetails } from '../../utils/openCameraDetails';
import type { OwnedItemProps } from '../OwnedItemProps';
import { ToolbarItem } from '../ToolbarItem';

/** Leads to all that is known of a camera. */
export function CameraDetailsButton({ camera, onTap, ...others }: OwnedItemProps & { camera: Camera }) {
  const open = () => {
    // Comes first, since in the menu "More Items" this call also closes the menu.
    onTap?.();
    openCameraDetails(camera);
  };
  return <ToolbarItem {...others} icon={Icons.cameraSettings} title={KZ._('Camera Settings')} onTap={open} />;
}
