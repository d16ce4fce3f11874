import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import SearchSelectionStore from '../../stores/SearchSelectionStore';

/** Forgets all previous searches, also those that aren't listed now. */
export function PreviousSearchClearButton({ onTap, ...others }: OwnedItemProps) {
  const isEmpty = useStores(() => SearchSelectionStore.getHistory().length === 0);
  const clear = () => {
    SearchSelectionActions.clearHistory();
    ApplicationActions.changePage(PageTypes.searchSelection);
    onTap?.();
  };
  return (
    <ToolbarItem
      {...others}
      icon={Icons.clearAll}
      title={KZ._('Clear All')}
      disabled={isEmpty}
      onTap={clear}
    />
  );
}
