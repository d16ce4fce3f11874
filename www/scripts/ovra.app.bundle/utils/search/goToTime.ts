import PanelActions from '../../actions/PanelActions';
import SearchActions from '../../actions/SearchActions';
import { runLater } from '../../libs/flux/runLater';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import SearchStore from '../../stores/SearchStore';

// All but the last of these dispatch at once: don't call them from within a dispatch.

const { search } = PanelGroupTypes;

/**
 * Moves the whole search to a time, and plays from there or stands still. It stands where there is only video in cold storage,
 * and where somebody has yet to answer: else playback would go on to another recording, and nobody would know why.
 *
 * Whatever changes the time leads here, so that the recorder's search of that time is always the one that is played.
 */
export function goToTime(time: Date, speed: number): void {
  playSearchOf(time);
  const isThere = SearchStore.isLegacy() && SearchStore.isAt(time); // to seek there is to search anew
  if (!isThere) PanelActions.seekToTime(search, time);
  PanelActions.setPlaybackSpeed(search, canPlayFrom(time) ? speed : 0);
}

/**
 * A search that was widened consists of several on the recorder, each with a span of its own. Older web services search anew
 * for each time.
 */
function playSearchOf(time: Date): void {
  if (SearchStore.isLegacy()) return;
  const found = SearchStore.getCurrentSearchIdObj(time);
  if (found && found.search !== SearchStore.getSearch()) SearchActions.setSearch(found.search);
}

function canPlayFrom(time: Date): boolean {
  const finding = SearchStore.getMetadata()?.getFinding(time);
  return finding !== 'inColdStorage' && finding !== 'notAnswered' && !SearchStore.hasGivenUp();
}

/** Plays an event from its start. That may lie before all that was searched, and only what was searched can be played. */
export function playEvent({ start }: { start: Date }): void {
  const earliest = SearchStore.getDisplayStart();
  goToTime(earliest && earliest > start ? earliest : start, 1);
}

/** Begins a drag through the recording. Until it ends, the panels show single pictures of the time that is dragged to. */
export function beginDrag(): void {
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
  goToTime(time, 0);
  SearchActions.setSpeedSearch(false); // for where the search stands there already
}

/** What the players have told last, until the store knows it. */
let news: Date | undefined;

/**
 * Takes over the time that the players tell. They also do so within the dispatch of a seek, so it is handed on later: the
 * newest alone, or the strip would flick back to the time before the seek.
 */
export function followPlayers(time: Date): void {
  if (!news) {
    runLater(() => {
      const newest = news;
      news = undefined;
      if (newest) SearchActions.setTime(newest);
    });
  }
  news = time;
}
