import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type EventMonitorProfilesToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const EventMonitorProfilesToolbar = ({ id, ...others }: EventMonitorProfilesToolbarProps) => (
  <Toolbar
    title={KZ._('Profiles')}
    left={[<MenuButton key="menu" />]}
    right={[<ListHeaderSortButton key="sort" id={id} />]}
    {...others}
  />
);
