import { BackButton } from '../../header/BackButton';
import { ListToolbar } from '../../header/ListToolbar';
import { MenuButton } from '../../header/MenuButton';

type ServersToolbarProps = {
  /** That of the list. */
  id: string;
  /** Whether the page was opened from the menu. */
  isMenu: boolean;
};

export const ServersToolbar = ({ id, isMenu }: ServersToolbarProps) => (
  <ListToolbar
    id={id}
    title={KZ._('Servers')}
    left={[isMenu ? <MenuButton key="menu" /> : <BackButton key="back" />]}
  />
);
