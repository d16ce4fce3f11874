import { Moment } from '@brinmoor/recordings';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { toListedItems } from '../../stores/aggregators/listedItems';
import SearchStore from '../../stores/SearchStore';

/**
 * Has the next search be set up from the present one, be it one that has failed: with its cameras, from the time on at which the
 * user stands, and by the clock that it shows. Without a search, what was set up before stays.
 */
export function takeOverSearch(): void {
  const items = toListedItems(SearchStore.getItems());
  const time = SearchStore.getShownTime();
  if (items.length === 0 || !time) return;
  const clock = SearchStore.getClock();
  SearchSelectionActions.setInitialSearch({
    start: new Moment(time, clock),
    useServerTime: clock.isOfRecorder,
    items,
  });
}
