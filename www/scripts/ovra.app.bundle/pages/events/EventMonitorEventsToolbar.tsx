import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';
import { DismissAllButton } from './DismissAllButton';

type EventMonitorEventsToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const EventMonitorEventsToolbar = ({ id, ...others }: EventMonitorEventsToolbarProps) => (
  <Toolbar
    title={KZ._('Events')}
    left={[<MenuButton key="menu" />]}
    right={[<ListHeaderSortButton key="sort" id={id} />, <DismissAllButton key="dismiss-all" />]}
    {...others}
  />
);
