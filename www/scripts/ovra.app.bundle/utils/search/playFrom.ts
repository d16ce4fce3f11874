import { hurry } from '@brinmoor/chain';
import PanelActions from '../../actions/PanelActions';
import SearchActions, { type SearchReach } from '../../actions/SearchActions';
import { findLastPicture } from '../../libs/search/lastPicture';
import { DELTA_TIME_FOR_FETCH_METADATA } from '../../libs/search/SearchUtils';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import { Camera, getListedKey } from '../../types/Camera';
import { isCamera, type SearchItem } from '../../types/SearchItem';
import { getFurtherRequest } from './getFurtherRequest';
import { goToTime, playEvent } from './goToTime';

const { search } = PanelGroupTypes;

/** Milliseconds within which somebody is still at the start of a search that has begun to play. */
const MOMENT = 5000;

/**
 * Plays from a time. Where that was not searched, another search around it takes the place of this one, and the panel in
 * focus stays there.
 */
export function playFrom(time: Date, reach?: SearchReach): void {
  if (SearchStore.getMetadata()?.getFinding(time) === 'notSearched') searchAnew(time, reach);
  else goToTime(time, 1);
}

/**
 * Plays on from a time. From the last picture, and from a gap after it, that leads beyond what was searched. Where somebody
 * has yet to answer, they are asked at once: what comes next would be another recording.
 */
export function playOn(time: Date): void {
  const finding = SearchStore.getMetadata()?.getFinding(time);
  if (finding === 'notAnswered') hurry(SearchStore.getItems()[0]?.serverKey);
  else if (finding === 'notSearched' || (finding === 'playable' && !isAtEnd(time))) playFrom(time);
  else playNext(time);
}

/** Plays the next recording. Where none was found, there may be one beyond what was searched. */
export function playNext(time: Date): void {
  const metadata = SearchStore.getMetadata();
  const next = metadata?.earliestEventAfter(time);
  if (next) playEvent(next);
  else if (metadata?.hasEventForTime(time) && !isAtEnd(time)) pause();
  else if (metadata) searchAnew(metadata.coverage.span.end, 'later');
}

/** The same backward. */
export function playPrevious(time: Date): void {
  const metadata = SearchStore.getMetadata();
  const previous = metadata?.earliestEventBefore(time);
  const start = metadata?.coverage.span.start.getTime() ?? 0;
  if (previous) playEvent(previous);
  else if (metadata?.hasEventForTime(time) && time.getTime() - start > MOMENT) pause();
  else if (metadata) searchAnew(metadata.coverage.span.start, 'earlier');
}

const pause = () => PanelActions.setPlaybackSpeed(search, 0);

/** Whether nothing follows that was found, not even the rest of a recording. */
function isAtEnd(time: Date): boolean {
  const metadata = SearchStore.getMetadata();
  const end = SearchStore.getDisplayEnd();
  const last = metadata && end && findLastPicture(metadata.items, end.getTime());
  return !last || time.getTime() >= last.time;
}

function searchAnew(time: Date, reach?: SearchReach): void {
  const request = getFurtherRequest({
    start: new Date(time.getTime() - DELTA_TIME_FOR_FETCH_METADATA),
    end: new Date(time.getTime() + DELTA_TIME_FOR_FETCH_METADATA),
    items: SearchStore.getItems().map(withShownView),
    playFrom: time,
    reach,
  });
  const focus = PanelStore.getFocusCamera(search);
  SearchActions.clearSearch(); // it would take what the next search is made of with it
  SearchActions.getSearch(request);
  const shown = focus && PanelStore.getCameraForSlot(search, focus.slot);
  if (shown) PanelActions.setFocusCamera({ groupId: search, ...shown });
}

/** A camera as its panel shows it, be it as a digital-PTZ view, which ends with the search. */
function withShownView(item: SearchItem): SearchItem {
  if (!isCamera(item)) return item;
  const key = getListedKey(item);
  const shown = PanelStore.getCamerasArray(search).find((camera) => getListedKey(camera) === key);
  return shown ? new Camera(shown.source, item.children) : item;
}
