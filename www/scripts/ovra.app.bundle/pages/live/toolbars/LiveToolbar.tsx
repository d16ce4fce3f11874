/*
 * Puts together the live page's tool bar: the menu button on the left, and on the right the change
 * of layout, the search and the menu of further commands. The buttons do their work themselves;
 * only the search depends on a permission.
 */
import { MenuButton } from '../../../header/MenuButton';
import { Toolbar } from '../../../header/Toolbar';
import { useStores } from '../../../libs/useStores';
import PermissionsStore from '../../../stores/PermissionsStore';
import { Permission } from '../../../types/Permission';
import { SearchButton } from '../search/SearchButton';
import { LayoutButton } from './LayoutButton';
import { MenuBar } from './MenuBar';

/** The tool bar of the live page, as long as nothing else is going on there. */
export function LiveToolbar() {
  // Read through the stores, so that the search button appears as soon as a recorder allows it.
  const canSearch = useStores(() =>
    PermissionsStore.getAppPermissions().hasPermission(Permission.search.base),
  );
  return (
    <Toolbar
      title={KZ._('Live')}
      left={[<MenuButton key="menu" />]}
      right={[
        <LayoutButton key="layout" />,
        canSearch && <SearchButton key="search" />,
        <MenuBar key="more" />,
      ]}
    />
  );
}
