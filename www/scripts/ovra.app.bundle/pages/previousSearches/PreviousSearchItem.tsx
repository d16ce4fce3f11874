import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { Icons } from '../../common/icons/Icons';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { PageTypes } from '../../libs/PageTypes';
import { getSelectionClock } from '../../libs/search/SearchUtils';
import { dateTimeZoneText, formatString } from '../../libs/UiUtils';
import type { ListedSearch } from './listSearches';

/** A tap sets the search up again, as soon as its recorder is there. */
export function PreviousSearchItem({ search }: { search: ListedSearch }) {
  const { start, useServerTime, items, listed, owner } = search;
  const [first] = listed;
  const setUp = () => {
    SearchSelectionActions.setSearchDate({ start, useServerTime });
    SearchSelectionActions.setItems(items);
    ApplicationActions.changePage(PageTypes.searchSelection);
  };
  const { instant, clock } = start.on(
    first ? getSelectionClock({ items: listed, useServerTime }) : start.clock,
  );
  return (
    <ListItem
      left={<ListIconPrimary icon={Icons.search} />}
      lines={[
        items.map(({ name }) => name).join(', '),
        first ? `${first.server} (${first.service})` : formatString(KZ._('Waiting for {0}'), [owner]),
        dateTimeZoneText(instant, clock),
      ]}
      disabled={!first}
      onTap={setUp}
    />
  );
}
