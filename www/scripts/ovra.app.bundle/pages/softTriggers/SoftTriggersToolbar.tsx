import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

type SoftTriggersToolbarProps = ToolbarProps & {
  /** The list that it sorts. */
  id: string;
};

export const SoftTriggersToolbar = ({ id, ...others }: SoftTriggersToolbarProps) => (
  <Toolbar
    title={KZ._('Soft Triggers')}
    left={[<MenuButton key="soft-triggers-menu" />]}
    right={[<ListHeaderSortButton key="soft-triggers-sort" id={id} />]}
    {...others}
  />
);
