import ApplicationActions from '../../actions/ApplicationActions';
import { Icons } from '../../common/icons/Icons';
import { PageTypes } from '../../libs/PageTypes';
import type { OwnedItemProps } from '../OwnedItemProps';
import { ToolbarItem } from '../ToolbarItem';

/** Will offer the camera in focus to other displays. So far it only leads to the page that lists them. */
export function VideoPushButton({ onTap, ...others }: OwnedItemProps) {
  const open = () => {
    onTap?.();
    ApplicationActions.changePage(PageTypes.videoPushTargetList);
  };
  return <ToolbarItem {...others} icon={Icons.videoPush} title={KZ._('Video Push')} onTap={open} />;
}
