import PanelActions from '../../actions/PanelActions';
import SearchActions from '../../actions/SearchActions';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import SearchStore from '../../stores/SearchStore';

// All of these dispatch at once: don't call them from within a dispatch.

const { search } = PanelGroupTypes;

/** Moves the whole search to a time, and plays from there or stands still. */
export function goToTime(time: Date, speed: 0 | 1): void {
  const target = new Date(time);
  SearchActions.setTime(target);
  PanelActions.seekToTime(search, target);
  PanelActions.setPlaybackSpeed(search, speed);
}

/** Begins a drag through the recording. Until it ends, the panels show single pictures of the time that is dragged to. */
export function beginDrag(time: Date): void {
  SearchActions.setSpeedSearchTime(time);
  SearchActions.setSpeedSearch(true);
  PanelActions.setPlaybackSpeed(search, 0);
}

/** Call it once for an animation frame at the most. */
export function dragToTime(time: Date): void {
  SearchActions.setSpeedSearchTime(time);
}

/** Leaves the players where the drag has ended, paused. */
export function endDrag(): void {
  const time = SearchStore.getSpeedSearchTime();
  if (!SearchStore.getSpeedSearch() || !time) return;
  goToTime(time, 0); // first, so that nothing shows the time before the drag once more
  SearchActions.setSpeedSearch(false);
}

/** Takes over the time that the players of the search report. They also do that within a dispatch. */
export function followPlayers(time: Date): void {
  SearchActions.setTime.defer(time);
}
