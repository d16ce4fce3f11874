import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';
import type { ReceivedEvent } from '../../types/Occurrence';

type DismissAllButtonProps = OwnedItemProps & { events: readonly ReceivedEvent[] };

/** Clears the events that the page shows. Without any, it still clears the notes of missing ones. */
export const DismissAllButton = ({ events, onTap, ...others }: DismissAllButtonProps) => (
  <ToolbarItem
    {...others}
    icon={Icons.clearAll}
    title={KZ._('Dismiss All')}
    onTap={() => {
      EventMonitoringActions.deleteReceivedEvents(events.map(({ event }) => event));
      onTap?.();
    }}
  />
);
