/*
 * Offers a search in the menu of a camera, and draws nothing where the user may not search it. A
 * tap makes this camera the selection, changes the page and then tells the menu through onTap.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { ContextMenuItem } from '../../common/components/ContextMenuItem';
import type { ItemProps } from '../../contextmenu/ItemProps';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { toListedItems } from '../../stores/aggregators/listedItems';
import { may } from '../../stores/aggregators/may';
import type { Camera } from '../../types/Camera';

/** Begins a search for what a camera has recorded. */
export function SearchItem({ camera, onTap }: ItemProps & { camera: Camera }) {
  const canSearch = useStores(() => may('search', camera));
  const search = () => {
    // The selection comes first, so that the page already finds the camera when it opens.
    SearchSelectionActions.setItems(toListedItems([camera]));
    ApplicationActions.changePage(PageTypes.searchSelection);
    onTap?.();
  };
  return canSearch && <ContextMenuItem content={KZ._('Search')} onTap={search} />;
}
