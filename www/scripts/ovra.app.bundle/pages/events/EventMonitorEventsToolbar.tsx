/*
 * Sets the title and the two right-hand buttons of the common list toolbar. The remaining props
 * are spread last, so one of the same name that a caller passes replaces what is set here.
 */
import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';
import type { ReceivedEvent } from '../../types/Occurrence';
import { DismissAllButton } from './DismissAllButton';

type EventMonitorEventsToolbarProps = ListToolbarProps & {
  /** What the list shows. */
  events: readonly ReceivedEvent[];
};

export const EventMonitorEventsToolbar = ({ events, ...others }: EventMonitorEventsToolbarProps) => (
  <ListToolbar
    title={KZ._('Events')}
    right={[
      <ListHeaderSortButton key="sort" id={others.id} />,
      <DismissAllButton key="dismiss-all" events={events} />,
    ]}
    {...others}
  />
);
