import { steadyNow } from '@brinmoor/chain';
import { useEffect } from 'react';
import PanelActions from '../../../actions/PanelActions';
import SearchActions from '../../../actions/SearchActions';
import { everySecond } from '../../../libs/everySecond';
import { followStores } from '../../../libs/followStores';
import { RequestStatusTypes } from '../../../libs/RequestStatusTypes';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import PanelStore from '../../../stores/PanelStore';
import SearchStore from '../../../stores/SearchStore';
import { getFurtherRequest } from '../../../utils/search/getFurtherRequest';
import { goToTime } from '../../../utils/search/goToTime';
import { followWriting } from '../../../utils/search/playFrom';
import { decideStep, type PlaybackStep, type SearchSituation } from './decideStep';
import type { JumpTimer } from './JumpTimer';

const { search } = PanelGroupTypes;

type MetadataMonitorProps = Pick<JumpTimer, 'createTimer'>;

/**
 * Steers playback by what was recorded: begins it, looks further where there is nothing, passes over gaps and stops at the
 * end. How far it has come belongs to the search, so a page that comes back goes on from there.
 */
export function MetadataMonitor({ createTimer }: MetadataMonitorProps) {
  useEffect(() => {
    returnToTime();
    const look = () => {
      const situation = readSituation();
      if (situation) takeStep(decideStep(situation), createTimer);
    };
    const unfollow = followStores(look);
    const stop = everySecond(look); // nobody tells when somebody has been waited for long enough
    return () => {
      unfollow();
      stop();
    };
  }, [createTimer]);
  return null;
}

/**
 * New players know no more than the last seek. Those of an older web service go on where its search stands, and a successor has
 * had them seek to its time: another seek would end it. The speed is left alone, since it reads 0 during a new log-in.
 */
function returnToTime(): void {
  const time = SearchStore.getTime();
  if (time && readPhase() === 'found' && !SearchStore.hasSuccessor() && !SearchStore.isLegacy())
    PanelActions.seekToTime(search, time);
}

function readPhase(): SearchSituation['phase'] {
  const state = SearchStore.getSearchRequestState();
  if (state === RequestStatusTypes.succeeded) return 'found';
  const isWaiting =
    SearchStore.getIsContinousSearch() || SearchStore.hasGivenUp() || SearchStore.hasSuccessor();
  return isWaiting || state === RequestStatusTypes.failed ? 'idle' : 'looking';
}

function readSituation(): SearchSituation | undefined {
  const metadata = SearchStore.getMetadata();
  const time = SearchStore.getTime()?.getTime();
  const start = SearchStore.getDisplayStart()?.getTime();
  const end = SearchStore.getDisplayEnd()?.getTime();
  const firstStart = SearchStore.getSearchIds()[0]?.start.getTime();
  const askedAt = SearchStore.getAskedAt()?.getTime();
  if (!metadata || !time || !start || !end || !firstStart || !askedAt) return undefined;
  return {
    metadata,
    phase: readPhase(),
    time,
    speed: PanelStore.getPlaybackSpeed(search),
    isDragging: SearchStore.getSpeedSearch(),
    searched: { start, end },
    firstStart,
    askedAt,
    waited: steadyNow() - SearchStore.getBegunAt(),
    reach: SearchStore.getReach(),
  };
}

function takeStep(step: PlaybackStep, createTimer: JumpTimer['createTimer']): void {
  if (step.kind === 'start') begin(new Date(step.time), 1);
  else if (step.kind === 'stay') begin(new Date(step.time), 0);
  else if (step.kind === 'await') showTimeline();
  else if (step.kind === 'jump') createTimer(new Date(step.time), step.isFreeRun);
  else if (step.kind === 'extend') extend(new Date(step.start), new Date(step.end));
  else if (step.kind === 'rest') goToTime(new Date(step.time), 0);
  else if (step.kind === 'follow') followWriting(new Date(step.time));
  else if (step.kind === 'pause') PanelActions.setPlaybackSpeed(search, 0);
  else if (step.kind === 'giveUp') giveUp();
}

function begin(time: Date, speed: 0 | 1): void {
  goToTime(time, speed);
  SearchActions.setSearchRequestState(RequestStatusTypes.succeeded);
  SearchActions.setMetadataDisplay(true);
}

/** The panels say whose answer is missing. Once it is there, or the user goes elsewhere, the search goes on. */
function showTimeline(): void {
  if (SearchStore.getSearchRequestState() !== RequestStatusTypes.pending) return;
  SearchActions.setSearchRequestState(RequestStatusTypes.noResults);
  SearchActions.setMetadataDisplay(true);
}

const extend = (start: Date, end: Date) =>
  SearchActions.getSearch(getFurtherRequest({ start, end, isContinousSearch: true }));

/** The timeline shows how far was searched, and offers to look at another time. */
function giveUp(): void {
  SearchActions.searchTimedOut();
  SearchActions.setMetadataDisplay(true);
}
