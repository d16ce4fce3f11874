import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type GroupsToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const GroupsToolbar = ({ id, ...others }: GroupsToolbarProps) => (
  <Toolbar
    title={KZ._('Groups')}
    left={[<MenuButton key="groups-menu" />]}
    right={[<ListHeaderSortButton key="groups-sort" id={id} />]}
    {...others}
  />
);
