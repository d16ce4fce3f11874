import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { ContextMenuItem } from '../../common/components/ContextMenuItem';
import type { ItemProps } from '../../contextmenu/ItemProps';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { toListedItems } from '../../stores/aggregators/listedItems';
import PermissionsStore from '../../stores/PermissionsStore';
import type { Camera } from '../../types/Camera';
import { Permission } from '../../types/Permission';

/** Begins a search for what a camera has recorded. */
export function SearchItem({ camera, onTap }: ItemProps & { camera: Camera }) {
  const canSearch = useStores(() =>
    PermissionsStore.getAppPermissions().hasPermission(Permission.search.base),
  );
  const search = () => {
    SearchSelectionActions.setItems(toListedItems([camera]));
    ApplicationActions.changePage(PageTypes.searchSelection);
    onTap?.();
  };
  return canSearch && <ContextMenuItem content={KZ._('Search')} onTap={search} />;
}
