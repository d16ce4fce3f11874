import { MenuButton } from '../../../header/MenuButton';
import { Toolbar } from '../../../header/Toolbar';

/** The tool bar of a search while no panel is in focus. */
export const SearchToolbar = () => <Toolbar left={[<MenuButton key="search-menu-toolbar" />]} />;
