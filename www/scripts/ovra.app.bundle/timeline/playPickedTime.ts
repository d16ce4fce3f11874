import PanelActions from '../actions/PanelActions';
import SearchActions from '../actions/SearchActions';
import { DELTA_TIME_FOR_FETCH_METADATA } from '../libs/search/SearchUtils';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import PanelStore from '../stores/PanelStore';
import SearchStore from '../stores/SearchStore';
import { getFurtherRequest } from '../utils/search/getFurtherRequest';
import { goToTime } from '../utils/search/goToTime';

const { search } = PanelGroupTypes;

/**
 * Plays from a time. Where that was not searched, another search around it takes the place of this one, and the panel in
 * focus stays there.
 */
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
  const focus = PanelStore.getFocusCamera(search);
  SearchActions.clearSearch(); // it would take what the next search is made of with it
  SearchActions.getSearch(request);
  const shown = focus && PanelStore.getCameraForSlot(search, focus.slot);
  if (shown) PanelActions.setFocusCamera({ groupId: search, ...shown });
}
