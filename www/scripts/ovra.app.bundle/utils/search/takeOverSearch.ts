import { Moment } from '@brinmoor/recordings';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import type { PageType } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { toListedItems } from '../../stores/aggregators/listedItems';
import { isSettingUpSearch } from '../../stores/application/pages';
import SearchStore from '../../stores/SearchStore';

/**
 * Has the next search be set up from the present one, be it one that has failed: with its cameras, from the time on at which the
 * user stands, and by the clock that it shows. What they are setting up already stays, as it does without a search, and so does what
 * they have changed there before another look at this one.
 *
 * @param way the pages over which the user has come to where they leave the search, the last one among them
 */
export function takeOverSearch(way: readonly PageType[] = ApplicationStore.getState().pageHistory): void {
  if (isSettingUpSearch(way)) return;
  const items = toListedItems(SearchStore.getItems());
  const time = SearchStore.getShownTime();
  if (items.length === 0 || !time) return;
  const clock = SearchStore.getClock();
  SearchSelectionActions.takeOverSearch({
    start: new Moment(time, clock),
    useServerTime: clock.isOfRecorder,
    items,
  });
}
