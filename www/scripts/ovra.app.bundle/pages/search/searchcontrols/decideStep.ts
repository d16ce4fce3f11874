import type { SearchReach } from '../../../actions/SearchActions';
import { findLastPicture, isJustAfter } from '../../../libs/search/lastPicture';
import { type Metadata, type MetadataEvent, MetadataTypes } from '../../../libs/search/Metadata';
import { DELTA_TIME_FOR_FETCH_METADATA, MIN_SEARCH_DATE } from '../../../libs/search/SearchUtils';

/** All times are in milliseconds since 1970. */
type Span = { start: number; end: number };

export type SearchSituation = {
  metadata: Metadata;
  /** `idle`: a wider span is being searched, or all of that was in vain. */
  phase: 'looking' | 'found' | 'idle';
  /** Where playback stands. */
  time: number;
  speed: number;
  isDragging: boolean;
  /** What has been searched so far. */
  searched: Span;
  /** Where the first span began, and when it was asked for. */
  firstStart: number;
  askedAt: number;
  /** Milliseconds since the search has begun, which asks the recorder and the cloud archive. */
  waited: number;
  reach: SearchReach;
};

export type PlaybackStep =
  /** `await`: somebody who may have something to play hasn't answered yet. */
  | { kind: 'none' | 'pause' | 'await' | 'giveUp' }
  | { kind: 'start'; time: number }
  /** Stands at a recording that can't be played here. */
  | { kind: 'stay'; time: number }
  /** Stands still at the last picture. */
  | { kind: 'rest'; time: number }
  /** The same where more was asked for than the recorder has written so far. */
  | { kind: 'follow'; time: number }
  /** Over a gap. @param isFreeRun whether what follows was recorded all the time, be it in many pieces */
  | { kind: 'jump'; time: number; isFreeRun: boolean }
  | ({ kind: 'extend' } & Span);

/**
 * Milliseconds for which a cloud archive is waited for that is slow or has failed, with those for which the search itself has waited.
 * Whoever is where it can't be reached sees something else after that.
 */
const CLOUD_PATIENCE = 10_000;

/** How far from its first start a search is widened to each side, in milliseconds. */
const MAX_DELTA_TIME_TO_FETCH_META = 36 * 3_600_000;

/** Milliseconds of a long recording that show how it has ended. */
const LAST_PART = 5 * 60_000;

/** A shorter rest isn't worth a search. */
const SHORTEST_EXTENSION = 60_000;

/**
 * The rest of a gap that playback simply runs through. Older web services, which search anew for each jump, may begin by a
 * fraction of a second before the time that was asked for: without this they would search for ever.
 */
const SHORTEST_JUMP = 1000;

/** The players tell the time a few times a second. From here on, they might run out of pictures before the next time. */
const LAST_MOMENT = 300;

/** What playback needs next, beside what the user does. */
export function decideStep(situation: SearchSituation): PlaybackStep {
  const { phase, isDragging, speed } = situation;
  if (isDragging) return { kind: 'none' };
  if (phase === 'looking') return look(situation);
  return phase === 'found' && speed > 0 ? goOn(situation) : { kind: 'none' };
}

/** A search that is widened tells of more than was asked for. So it stays within what is known to have been recorded. */
const look = (situation: SearchSituation): PlaybackStep =>
  findStart(situation) ??
  findRest(situation) ??
  findObstacle(situation) ??
  findExtension(situation) ??
  findLatest(situation) ?? { kind: 'giveUp' };

/**
 * At the time itself where that was recorded, be it in cold storage. Else at the next recording that can be played, or at the
 * last one before. Most recordings lie on the recorder: while that is silent, a copy of another time stands for none of them.
 */
function findStart({ metadata, time, searched, reach, waited }: SearchSituation): PlaybackStep | undefined {
  const date = new Date(time);
  const finding = metadata.getFinding(date);
  const startOf = (event: MetadataEvent | undefined): PlaybackStep | undefined =>
    event && { kind: 'start', time: getPlayableStart(event, searched.start) };
  // A recording that goes over the edge of the search before this one has an earlier part.
  if (reach === 'earlier')
    return startOf(metadata.earliestEventBefore(date) ?? metadata.eventsForTime(date)[0]);
  if (finding === 'playable') return { kind: 'start', time };
  const later = startOf(metadata.earliestEventAfter(date));
  if (reach === 'later') return later;
  const isAwaited = waited < CLOUD_PATIENCE || !metadata.coverage.isComplete('recorder');
  if (finding === 'notAnswered' && isAwaited) return { kind: 'await' };
  if (finding === 'inColdStorage') return { kind: 'stay', time };
  const before = metadata.earliestEventBefore(date);
  if (later || !before || reach === 'within') return later;
  // It may have begun hours before the time that was asked for, or in many pieces.
  const lastPart = Math.max(before.end.getTime() - LAST_PART, searched.start);
  return metadata.hasEventForTime(new Date(lastPart)) ? { kind: 'start', time: lastPart } : startOf(before);
}

/** Of an event, what follows is still to be written for a moment. Nothing else is played in its place. */
function findRest({ metadata, time, searched, reach }: SearchSituation): PlaybackStep | undefined {
  const isOpen = reach === 'within' && metadata.coverage.span.end.getTime() < searched.end;
  return isOpen ? { kind: 'follow', time } : undefined;
}

/** What was recorded in cold storage, or may be known soon. Anything else would be another recording than the one asked for. */
function findObstacle({ metadata, time, reach }: SearchSituation): PlaybackStep | undefined {
  if (reach === 'later' || reach === 'earlier') return undefined;
  const recorded = metadata.findRecordedTime(new Date(time));
  if (recorded) return { kind: 'stay', time: recorded.getTime() };
  return metadata.coverage.isComplete() ? undefined : { kind: 'await' };
}

/** To each side as far as it goes, forward first. */
function findExtension({ searched, firstStart, askedAt, reach }: SearchSituation): PlaybackStep | undefined {
  if (reach === 'within') return undefined;
  const latest = Math.min(firstStart + MAX_DELTA_TIME_TO_FETCH_META, askedAt);
  const earliest = Math.max(firstStart - MAX_DELTA_TIME_TO_FETCH_META, MIN_SEARCH_DATE.getTime());
  const { start, end } = searched;
  if (reach !== 'earlier' && latest - end >= SHORTEST_EXTENSION) {
    return { kind: 'extend', start: end, end: Math.min(end + DELTA_TIME_FOR_FETCH_METADATA, latest) };
  }
  if (reach !== 'later' && start - earliest >= SHORTEST_EXTENSION) {
    return { kind: 'extend', start: Math.max(start - DELTA_TIME_FOR_FETCH_METADATA, earliest), end: start };
  }
  return undefined;
}

/** The last picture, for whoever has just seen it: the recorder has nothing newer yet. */
function findLatest({ metadata, time, searched }: SearchSituation): PlaybackStep | undefined {
  const last = findLastPicture(metadata.items, searched.end);
  return last && isJustAfter(time, last) ? { kind: 'start', time: last.time } : undefined;
}

function goOn(situation: SearchSituation): PlaybackStep {
  const { metadata, time, searched, waited } = situation;
  const date = new Date(time);
  const last = findLastPicture(metadata.items, searched.end);
  if (!last) return { kind: 'pause' };
  if (time >= last.recordedUntil - LAST_MOMENT) {
    if (!isJustAfter(time, last)) return { kind: 'pause' };
    return findRest({ ...situation, time: last.time }) ?? { kind: 'rest', time: last.time };
  }
  if (metadata.hasEventForTime(date)) return { kind: 'none' };
  if (waited < CLOUD_PATIENCE && metadata.getFinding(date) === 'notAnswered') return { kind: 'none' };
  const next = metadata.earliestEventAfter(date);
  if (!next || next.start.getTime() >= searched.end) return { kind: 'pause' };
  const start = getPlayableStart(next, searched.start);
  if (start - time < SHORTEST_JUMP) return { kind: 'none' };
  return { kind: 'jump', time: start, isFreeRun: next.activeFlag === MetadataTypes.freeRun };
}

/** A recording may have begun before anything that was searched, and only what was searched can be played. */
const getPlayableStart = ({ start }: Pick<MetadataEvent, 'start'>, earliest: number): number =>
  Math.max(start.getTime(), earliest);
