import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type CamerasToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const CamerasToolbar = ({ id, ...others }: CamerasToolbarProps) => (
  <Toolbar
    title={KZ._('Cameras')}
    left={[<MenuButton key="cameras-menu" />]}
    right={[<ListHeaderSortButton key="cameras-sort" id={id} />]}
    {...others}
  />
);
