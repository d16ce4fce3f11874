/*
 * Draws the tool bar's button for a video push. A tap first runs the owner's onTap, if there is
 * one, and then hands the camera to offerToDisplays.
 */
import { Icons } from '../../common/icons/Icons';
import type { Camera } from '../../types/Camera';
import { offerToDisplays } from '../../utils/offerToDisplays';
import type { OwnedItemProps } from '../OwnedItemProps';
import { ToolbarItem } from '../ToolbarItem';

/** Offers the camera in focus to other displays. */
export function VideoPushButton({ camera, onTap, ...others }: OwnedItemProps & { camera: Camera }) {
  const offer = () => {
    onTap?.();
    offerToDisplays(camera);
  };
  return <ToolbarItem {...others} icon={Icons.videoPush} title={KZ._('Video Push')} onTap={offer} />;
}
