import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { Icons } from '../../common/icons/Icons';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { PageTypes } from '../../libs/PageTypes';
import { dateTimeText } from '../../libs/UiUtils';
import type { SearchHistoryRecord } from '../../stores/SearchSelectionStore';
import type { SearchItem } from '../../types/SearchItem';

/** A stored search with what is left of its items, at least one. */
export type PreviousSearch = Omit<SearchHistoryRecord, 'items'> & {
  items: readonly SearchItem[];
};

/** A tap sets the search up again. */
export function PreviousSearchItem({ item }: { item: PreviousSearch }) {
  const start = new Date(item.start);
  const { items } = item;
  const [first] = items;
  const setUp = () => {
    SearchSelectionActions.setSearchDate({ start, useServerTime: item.useServerTime });
    SearchSelectionActions.setItems(items);
    ApplicationActions.changePage(PageTypes.searchSelection);
  };
  return (
    <ListItem
      left={<ListIconPrimary icon={Icons.search} />}
      lines={[
        items.map(({ name }) => name).join(', '),
        `${first?.server} (${first?.service})`,
        dateTimeText(start),
      ]}
      onTap={setUp}
    />
  );
}
