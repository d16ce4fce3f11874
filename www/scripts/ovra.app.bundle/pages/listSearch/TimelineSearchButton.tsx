/*
 * Changes to the search page and touches neither time nor speed, so a video paused at 30 seconds
 * is still paused there.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';
import { PageTypes } from '../../libs/PageTypes';

/** Leads back to the video of the search, which stays paused. */
export function TimelineSearchButton({ onTap, ...others }: OwnedItemProps) {
  const open = () => {
    ApplicationActions.changePage(PageTypes.search);
    // onTap is taken out of the props, so the owner would not hear of the tap without this call.
    onTap?.();
  };
  return <ToolbarItem {...others} icon={Icons.timelineSearch} title={KZ._('Timeline Search')} onTap={open} />;
}
