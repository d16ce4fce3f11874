/*
 * Starts a search from the selection and start time in the store, and is disabled while these
 * can't be searched.
 */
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
  // Needs at least one item, whose recorder also determines the latest time allowed.
  const isDisabled = useStores(() => {
    const [first] = SearchSelectionStore.getItems();
    const latest = ClockStore.getLatest(first?.serverKey);
    return !first || getTimeRangeErrors(SearchSelectionStore.getStart().instant, latest).length > 0;
  });
  return (
    <FloatingActionButton icon={Icons.search} label={KZ._('Search')} disabled={isDisabled} onTap={search} />
  );
}

/**
 * The end is cut off at the latest time. A start at 10:00 gives an end at 14:00, or at 12:30 if
 * that is the latest.
 */
function search(): void {
  const { instant: start, clock } = SearchSelectionStore.getStart();
  const items = SearchSelectionStore.getItems();
  const latest = ClockStore.getLatest(items[0]?.serverKey);
  const end = new Date(start);
  // Hours past midnight roll over into the next day, so 22:00 leads to 02:00.
  end.setHours(end.getHours() + SPAN);
  startSearch({ items, start, end: end < latest ? end : latest, clock, isRecorded: true });
}
