import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type PartitionsToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const PartitionsToolbar = ({ id, ...others }: PartitionsToolbarProps) => (
  <Toolbar
    title={KZ._('Partitions')}
    left={[<MenuButton key="partitions-menu" />]}
    right={[<ListHeaderSortButton key="partitions-sort" id={id} />]}
    {...others}
  />
);
