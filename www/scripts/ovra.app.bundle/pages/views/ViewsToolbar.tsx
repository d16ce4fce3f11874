import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';
import { AddViewButton } from './AddViewButton';

type ViewsToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const ViewsToolbar = ({ id, ...others }: ViewsToolbarProps) => (
  <Toolbar
    title={KZ._('Views')}
    left={[<MenuButton key="views-menu" />]}
    right={[<AddViewButton key="views-add" />, <ListHeaderSortButton key="views-sort" id={id} />]}
    {...others}
  />
);
