/*
 * Flips the sort direction in ApplicationStore, from where the event list reads it. What the
 * events are sorted by is chosen in the dialog and stays as it is.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';
import { useStores } from '../../libs/useStores';
import ApplicationStore from '../../stores/ApplicationStore';
import { OvraBinaryModeSortTypes } from '../../types/OvraBinaryModeSortTypes';

const { alphabetical, reverseAlphabetical } = OvraBinaryModeSortTypes;

/** Turns the order of the events around. */
export function SortBinaryButton({ onTap, ...others }: OwnedItemProps) {
  // Read from the store and not kept here, so icon and description follow a change from elsewhere
  // too.
  const isReversed = useStores(() => ApplicationStore.getBinaryModeSortStyle() === reverseAlphabetical);
  const turnAround = () => {
    ApplicationActions.updateBinaryModeSortStyle(isReversed ? alphabetical : reverseAlphabetical);
    // The owner is told after the change. It has to be called here, since the onTap passed below
    // takes its place.
    onTap?.();
  };
  return (
    <ToolbarItem
      {...others}
      icon={isReversed ? Icons.sortAlphaDesc : Icons.sortAlphaAsc}
      title={KZ._('Sort')}
      aria-description={isReversed ? KZ._('Descending') : KZ._('Ascending')}
      onTap={turnAround}
    />
  );
}
