import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { MessageDialogTypes } from '../../types/MessageDialog';

/** Forgets all previous searches, also those of which nothing is left but what may come back. */
export function PreviousSearchClearButton({ onTap, ...others }: OwnedItemProps) {
  const isEmpty = useStores(() => SearchSelectionStore.getHistory().length === 0);
  const ask = () => {
    ApplicationActions.showMessageDialog({
      message: KZ._('Are you sure you want to delete all previous searches?'),
      type: MessageDialogTypes.YES_NO,
      onOK: clear,
    });
    onTap?.();
  };
  return (
    <ToolbarItem {...others} icon={Icons.clearAll} title={KZ._('Clear All')} disabled={isEmpty} onTap={ask} />
  );
}

function clear(): void {
  SearchSelectionActions.clearHistory();
  ApplicationActions.changePage(PageTypes.searchSelection);
}
