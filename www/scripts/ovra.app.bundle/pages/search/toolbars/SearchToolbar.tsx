/*
 * Draws the toolbar of a search, with the menu on the left and the search buttons on the right.
 * The drawer button depends on what the search store holds, and the others are there at all times.
 */
import { MenuButton } from '../../../header/MenuButton';
import { NewSearchButton } from '../../../header/NewSearchButton';
import { Toolbar } from '../../../header/Toolbar';
import { useStores } from '../../../libs/useStores';
import SearchStore from '../../../stores/SearchStore';
import { ListSearchButton } from './ListSearchButton';
import { SearchDrawerButton } from './SearchDrawerButton';

/** The tool bar of a search while no panel is in focus. */
export function SearchToolbar() {
  // While there is no metadata, the list below holds false in place of the button, which React
  // leaves out.
  const hasResult = useStores(() => SearchStore.getMetadata() !== null);
  return (
    <Toolbar
      left={[<MenuButton key="search-menu-toolbar" />]}
      right={[
        hasResult && <SearchDrawerButton key="search-drawer" />,
        <ListSearchButton key="search-toolbar-list-search" />,
        <NewSearchButton key="search-toolbar-new-search" />,
      ]}
    />
  );
}
