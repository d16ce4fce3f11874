import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type ToursToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const ToursToolbar = ({ id, ...others }: ToursToolbarProps) => (
  <Toolbar
    title={KZ._('Tours')}
    left={[<MenuButton key="tours-menu" />]}
    right={[<ListHeaderSortButton key="tours-sort" id={id} />]}
    {...others}
  />
);
