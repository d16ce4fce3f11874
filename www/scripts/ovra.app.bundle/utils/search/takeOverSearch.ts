import { Moment } from '@brinmoor/recordings';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import type { PageType } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { toListedItems } from '../../stores/aggregators/listedItems';
import { setsUpSearch } from '../../stores/application/pages';
import SearchStore from '../../stores/SearchStore';

/**
 * Has the next search be set up from the present one, be it one that has failed: with its cameras, from the time on at which the
 * user stands, and by the clock that it shows. What they are setting up already stays, as it does without a search.
 *
 * @param page on which the user leaves the search, which may be one that lies over it
 */
export function takeOverSearch(page: PageType = ApplicationStore.getCurrentPageInfo().pageId): void {
  if (setsUpSearch(page)) return;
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
