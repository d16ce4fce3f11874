/*
 * Draws a toolbar button that opens the list of previous searches. It is disabled while the
 * history in the store is empty.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import SearchSelectionStore from '../../stores/SearchSelectionStore';

export function PreviousSearchesButton({ onTap, ...others }: OwnedItemProps) {
  const isEmpty = useStores(() => SearchSelectionStore.getHistory().length === 0);
  // Changes the page first and then calls the handler of the owner, if there is one.
  const open = () => {
    ApplicationActions.changePage(PageTypes.previousSearches);
    onTap?.();
  };
  return (
    <ToolbarItem
      {...others}
      icon={Icons.timelineSearch}
      title={KZ._('Previous Searches')}
      disabled={isEmpty}
      onTap={open}
    />
  );
}
