import { ListHeaderSortButton } from './ListHeaderSortButton';
import { MenuButton } from './MenuButton';
import { Toolbar, type ToolbarProps } from './Toolbar';

export type ListToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

/** The tool bar of a page that shows a list. */
export const ListToolbar = ({ id, ...others }: ListToolbarProps) => (
  <Toolbar
    left={[<MenuButton key="menu" />]}
    right={[<ListHeaderSortButton key="sort" id={id} />]}
    {...others}
  />
);
