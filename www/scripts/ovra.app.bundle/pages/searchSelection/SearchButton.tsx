import { FloatingActionButton } from '../../common/buttons/FloatingActionButton';
import { Icons } from '../../common/icons/Icons';
import { getTimeRangeErrors } from '../../libs/search/SearchUtils';
import { useStores } from '../../libs/useStores';
import ClockStore from '../../stores/ClockStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { startSearch } from '../../utils/search/startSearch';

/** Hours that are searched, by the device's clock. */
const SPAN = 4;

/** Searches what the page shows. */
export function SearchButton() {
  const isDisabled = useStores(
    () =>
      SearchSelectionStore.getItems().length === 0 ||
      getTimeRangeErrors(SearchSelectionStore.getStart().instant, new Date()).length > 0,
  );
  return (
    <FloatingActionButton icon={Icons.search} label={KZ._('Search')} disabled={isDisabled} onTap={search} />
  );
}

function search(): void {
  const { instant: start, clock } = SearchSelectionStore.getStart();
  const items = SearchSelectionStore.getItems();
  // The start goes by this device's clock: cut to that of a recorder that is behind, the end could lie before it.
  const now = Math.max(Date.now(), ClockStore.getNow(items[0]?.serverKey).getTime());
  const end = new Date(start);
  end.setHours(end.getHours() + SPAN);
  startSearch({ items, start, end: new Date(Math.min(end.getTime(), now)), clock, isRecorded: true });
}
