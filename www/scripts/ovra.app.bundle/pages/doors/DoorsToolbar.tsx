import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type DoorsToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const DoorsToolbar = ({ id, ...others }: DoorsToolbarProps) => (
  <Toolbar
    title={KZ._('Doors')}
    left={[<MenuButton key="doors-menu" />]}
    right={[<ListHeaderSortButton key="doors-sort" id={id} />]}
    {...others}
  />
);
