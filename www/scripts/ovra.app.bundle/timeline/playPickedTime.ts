import SearchActions from '../actions/SearchActions';
import { DELTA_TIME_FOR_FETCH_METADATA } from '../libs/search/SearchUtils';
import SearchStore from '../stores/SearchStore';
import { getFurtherRequest } from '../utils/search/getFurtherRequest';
import { goToTime } from '../utils/search/goToTime';

/** Plays from a time. Where the search doesn't reach that far, another one around that time takes its place. */
export function playPickedTime(time: Date): void {
  const [start, end] = [SearchStore.getDisplayStart(), SearchStore.getDisplayEnd()];
  if (start && end && start <= time && time <= end) {
    goToTime(time, 1);
    return;
  }
  const request = getFurtherRequest({
    start: new Date(time.getTime() - DELTA_TIME_FOR_FETCH_METADATA),
    end: new Date(time.getTime() + DELTA_TIME_FOR_FETCH_METADATA),
    playFrom: time,
  });
  SearchActions.clearSearch(); // it would take what the next search is made of with it
  SearchActions.getSearch(request);
}
