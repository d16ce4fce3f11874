import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';
import type { ReceivedEvent } from '../../types/Occurrence';
import { DismissAllButton } from './DismissAllButton';

type EventMonitorEventsToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
  /** What that list shows. */
  events: readonly ReceivedEvent[];
};

export const EventMonitorEventsToolbar = ({ id, events, ...others }: EventMonitorEventsToolbarProps) => (
  <Toolbar
    title={KZ._('Events')}
    left={[<MenuButton key="menu" />]}
    right={[
      <ListHeaderSortButton key="sort" id={id} />,
      <DismissAllButton key="dismiss-all" events={events} />,
    ]}
    {...others}
  />
);
