import { hurry } from '@brinmoor/chain';
import PanelActions from '../../actions/PanelActions';
import SearchActions, { type SearchReach, type SearchRequest } from '../../actions/SearchActions';
import { findLastPicture } from '../../libs/search/lastPicture';
import { getSpanAround } from '../../libs/search/SearchUtils';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import { getFurtherRequest } from './getFurtherRequest';
import { goToTime, playEvent } from './goToTime';

const { search } = PanelGroupTypes;

/** Milliseconds within which somebody is still at the start of a search that has begun to play. */
const MOMENT = 5000;

/** Plays from a time. Where that was not searched, another search around it takes the place of this one. */
export function playFrom(time: Date, reach?: SearchReach): void {
  if (SearchStore.getMetadata()?.getFinding(time) === 'notSearched') searchAnew(time, reach);
  else goToTime(time, 1);
}

/**
 * Plays on from a time. From the last picture, and from a gap after it, that leads beyond what was searched. Who has yet to answer
 * is asked at once. While that is the recorder, the cloud archive has all that can be seen. Else it may have just this time, and
 * what comes next would be another recording.
 */
export function playOn(time: Date): void {
  const metadata = SearchStore.getMetadata();
  const finding = metadata?.getFinding(time);
  if (finding === 'notAnswered') {
    hurry(SearchStore.getItems()[0]?.serverKey);
    if (metadata?.coverage.isComplete('recorder')) return;
  }
  if (finding === 'notSearched' || (finding === 'playable' && !isAtEnd(time))) playFrom(time);
  else playNext(time);
}

/**
 * Plays the next recording. Where none was found, there may be one beyond what was searched: a recording that plays is first
 * paused, and the next tap leads on.
 */
export function playNext(time: Date): void {
  const metadata = SearchStore.getMetadata();
  const next = metadata?.earliestEventAfter(time);
  if (next) playEvent(next);
  else if (isPlaying(time) && !isAtEnd(time)) pause();
  else if (metadata) searchAnew(metadata.coverage.span.end, 'later');
}

/** The same backward. */
export function playPrevious(time: Date): void {
  const metadata = SearchStore.getMetadata();
  const previous = metadata?.earliestEventBefore(time);
  const start = metadata?.coverage.span.start.getTime() ?? 0;
  if (previous) playEvent(previous);
  else if (isPlaying(time) && time.getTime() - start > MOMENT) pause();
  else if (metadata) searchAnew(metadata.coverage.span.start, 'earlier');
}

const isPlaying = (time: Date) =>
  PanelStore.getPlaybackSpeed(search) > 0 && SearchStore.getMetadata()?.hasEventForTime(time);

const pause = () => PanelActions.setPlaybackSpeed(search, 0);

/** Whether nothing follows that was found, not even the rest of a recording. */
function isAtEnd(time: Date): boolean {
  const metadata = SearchStore.getMetadata();
  const end = SearchStore.getDisplayEnd();
  const last = metadata && end && findLastPicture(metadata.items, end.getTime());
  return !last || time.getTime() >= last.time;
}

/** Plays on from a time as soon as the recorder has written what comes next of the span that was asked for. */
export function followWriting(time: Date): void {
  const start = SearchStore.getDisplayStart();
  const end = SearchStore.getDisplayEnd();
  const follows = SearchStore.getMetadata()?.coverage.span.end;
  if (start && end) succeed({ start, end, playFrom: time, reach: 'within', follows });
}

function searchAnew(time: Date, reach?: SearchReach): void {
  if (SearchStore.getState().successor?.time?.getTime() === time.getTime()) return; // it is under way
  succeed({ ...getSpanAround(time), reach });
}

/** The search that is there stands still at the time until the next one has answered. */
function succeed(
  request: Pick<SearchRequest, 'start' | 'end' | 'reach' | 'follows'> & { playFrom: Date },
): void {
  if (SearchStore.isLegacy()) pause();
  else goToTime(request.playFrom, 0);
  SearchActions.getSearch(getFurtherRequest({ ...request, isSuccessor: true }));
}
