/*
 * Starts the search from the ticked panels and sound, and is disabled while nothing is ticked or
 * no selection is going on.
 */
import { Icons } from '../../../common/icons/Icons';
import type { OwnedItemProps } from '../../../header/OwnedItemProps';
import { ToolbarItem } from '../../../header/ToolbarItem';
import { useStores } from '../../../libs/useStores';
import { getLiveSelection, searchLiveSelection } from './searchFromLive';

/** Searches what the user has chosen on the live page. */
export function StartSearchButton({ onTap, ...others }: OwnedItemProps) {
  const isEmpty = useStores(() => {
    const { slots = [], audio = [] } = getLiveSelection() ?? {};
    return slots.length === 0 && audio.length === 0;
  });
  const search = () => {
    // Reads the selection before the owner hears of the tap, so nothing done in onTap can take it
    // away first.
    searchLiveSelection();
    onTap?.();
  };
  return (
    <ToolbarItem
      {...others}
      icon={Icons.checkmark}
      title={KZ._('Start Search')}
      disabled={isEmpty}
      onTap={search}
    />
  );
}
