import type { Clock } from '@brinmoor/recordings';
import { maximumSearchTimeMs, minimumSearchTimeMs } from '../../core/limits';

export type Range = { readonly start: Date; readonly end: Date };

const spanOf = ({ start, end }: Range): number => end.getTime() - start.getTime();

/** Moves the ends of a range by so many milliseconds. */
const move = ({ start, end }: Range, startBy: number, endBy = startBy): Range => ({
  start: new Date(start.getTime() + startBy),
  end: new Date(end.getTime() + endBy),
});

/** Whether the clock shows a later day than at another instant. */
export const isOnLaterDay = (instant: Date, clock: Clock, than = new Date()): boolean =>
  clock.fieldsOf(instant).date > clock.fieldsOf(than).date;

/** Moves a range by half its span, but never into tomorrow. */
export function shiftRange(
  range: Range,
  direction: 'shiftLeft' | 'shiftRight',
  clock: Clock,
  now = new Date(),
): Range {
  const half = spanOf(range) / 2;
  const shifted = move(range, direction === 'shiftLeft' ? -half : half);
  return isOnLaterDay(shifted.end, clock, now) ? move(shifted, -half) : shifted;
}

/** Halves a range around its middle, or makes it three times as long. Gives nothing when that is more than can be searched. */
export function zoomRange(range: Range, isIn: boolean, clock: Clock, now = new Date()): Range | undefined {
  const span = spanOf(range);
  const by = isIn ? -span / 4 : span;
  const { start, end } = move(range, -by, by);
  const zoomed = { start, end: isOnLaterDay(end, clock, now) ? lastHourOf(now, range.end, clock) : end };
  const missing = minimumSearchTimeMs - spanOf(zoomed);
  if (missing > 0) return move(zoomed, -missing / 2, missing / 2);
  return spanOf(zoomed) > maximumSearchTimeMs ? undefined : zoomed;
}

/** The last hour of a day, with the minutes of another time. */
function lastHourOf(day: Date, time: Date, clock: Clock): Date {
  const minutes = clock.fieldsOf(time).time.slice(2);
  return clock.read({ date: clock.fieldsOf(day).date, time: `23${minutes}` }) ?? time;
}

/**
 * Goes from a thumbnail to the time between its neighbours, or to twice the range around it.
 * @param interval between two thumbnails, in seconds
 */
export function zoomAround(time: Date, range: Range, interval: number, isIn: boolean): Range {
  const by = isIn ? interval * 1000 : spanOf(range);
  const zoomed = move({ start: time, end: time }, -by, by);
  return move(zoomed, 0, Math.max(0, minimumSearchTimeMs - spanOf(zoomed)));
}
