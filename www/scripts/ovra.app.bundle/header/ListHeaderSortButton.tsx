import { Icons } from '../common/icons/Icons';
import { ListSortTypes } from '../libs/SortUtils';
import { stateContainer } from '../stores/container';
import { getListSort, rotateListSort } from '../stores/container/list';
import { useContainer } from '../stores/container/useContainer';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

/** How each order looks, and what a screen reader says of it. */
const ORDERS = {
  [ListSortTypes.normal]: { icon: Icons.sort, description: KZ.N_('In the usual order') },
  [ListSortTypes.alphabetical]: { icon: Icons.sortAlphaAsc, description: KZ.N_('From A to Z') },
  [ListSortTypes.reverseAlphabetical]: { icon: Icons.sortAlphaDesc, description: KZ.N_('From Z to A') },
};

/** Shows how a list is sorted, and moves on to the next order. */
export function ListHeaderSortButton({ id, ...others }: OwnedItemProps & { id: string }) {
  const { icon, description } = ORDERS[useContainer((state) => getListSort(state, id))];
  const rotate = () => void stateContainer.dispatch(rotateListSort(id));
  return (
    <ToolbarItem
      {...others}
      icon={icon}
      title={KZ._('Sort')}
      aria-description={KZ._(description)}
      onTap={rotate}
    />
  );
}
