import { Icons } from '../common/icons/Icons';
import { ListSortTypes } from '../libs/SortUtils';
import store from '../stores/container';
import { getListSort, rotateListSort } from '../stores/container/list';
import { useContainer } from '../stores/container/useContainer';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

const icons = {
  [ListSortTypes.normal]: Icons.sort,
  [ListSortTypes.alphabetical]: Icons.sortAlphaAsc,
  [ListSortTypes.reverseAlphabetical]: Icons.sortAlphaDesc,
};

/** Shows how a list is sorted, and moves on to the next order. */
export function ListHeaderSortButton({ id, ...others }: OwnedItemProps & { id: string }) {
  const sort = useContainer((state) => getListSort(state, id));
  const rotate = () => void store.dispatch(rotateListSort(id));
  return <ToolbarItem {...others} icon={icons[sort]} title={KZ._('Sort')} onTap={rotate} />;
}
