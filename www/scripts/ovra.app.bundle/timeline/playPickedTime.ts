import SearchActions from '../actions/SearchActions';
import { DELTA_TIME_FOR_FETCH_METADATA } from '../libs/search/SearchUtils';
import SearchStore from '../stores/SearchStore';
import { getFurtherRequest } from '../utils/search/getFurtherRequest';
import { goToTime } from '../utils/search/goToTime';

/** Plays from a time. Where that was not searched, another search around it takes the place of this one. */
export function playPickedTime(time: Date): void {
  if (SearchStore.isSearched(time)) {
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
