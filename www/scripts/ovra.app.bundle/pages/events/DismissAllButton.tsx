import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';

/** Clears all events that have been received, also those that a filter hides. */
export const DismissAllButton = ({ onTap, ...others }: OwnedItemProps) => (
  <ToolbarItem
    {...others}
    icon={Icons.clearAll}
    title={KZ._('Dismiss All')}
    onTap={() => {
      EventMonitoringActions.deleteReceivedEvents();
      onTap?.();
    }}
  />
);
