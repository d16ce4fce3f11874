import type { Spanning } from '@brinmoor/recordings';
import type { EventIndex } from './EventIndex';

/** What was recorded of a camera. */
type Recorded = { playable: Pick<EventIndex<Spanning>, 'at' | 'lastBefore'> };

/** In milliseconds since 1970. */
export type LastPicture = {
  time: number;
  /** Where the last recording ends. */
  recordedUntil: number;
};

/** Recorders tell the ends of their recordings in whole seconds, so there may be no picture of the last one. */
const ROUNDING = 1000;

/** Milliseconds between the ends of recordings that all go on: recorders don't write for all cameras at once. */
export const SPREAD = 5000;

/** Milliseconds after which a time is no longer that of the last picture, but one of which nothing was recorded. */
const LONG_AFTER = 60_000;

/**
 * Where a search ends for the eye: at the last time of which all those cameras have a picture that were recorded to the end.
 *
 * @param until how far was searched, in milliseconds since 1970
 */
export function findLastPicture(items: readonly Recorded[], until: number): LastPicture | undefined {
  const ends = items.flatMap(({ playable }) => {
    const last = playable.at(until)[0] ?? playable.lastBefore(until);
    return last ? { start: last.start.getTime(), end: Math.min(last.end.getTime(), until) } : [];
  });
  if (ends.length === 0) return undefined;
  const recordedUntil = Math.max(...ends.map(({ end }) => end));
  const pictures = ends
    .filter(({ end }) => recordedUntil - end <= SPREAD)
    .map(({ start, end }) => Math.max(start, end - ROUNDING));
  return { time: Math.min(...pictures), recordedUntil };
}

/** Whether somebody who gets to a time wants to see the last picture, which was recorded shortly before. */
export const isJustAfter = (time: number, picture: LastPicture): boolean =>
  time >= picture.time && time - picture.time < LONG_AFTER;
