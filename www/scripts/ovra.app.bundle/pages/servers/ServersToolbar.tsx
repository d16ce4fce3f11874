import { BackButton } from '../../header/BackButton';
import { ListHeaderSortButton } from '../../header/ListHeaderSortButton';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';

type ServersToolbarProps = {
  /** That of the list. */
  id: string;
  /** Whether the page was opened from the menu. */
  isMenu: boolean;
};

export const ServersToolbar = ({ id, isMenu }: ServersToolbarProps) => (
  <Toolbar
    left={[isMenu ? <MenuButton key="menu" /> : <BackButton key="back" />]}
    title={KZ._('Servers')}
    right={[<ListHeaderSortButton key="sort" id={id} />]}
  />
);
