import type { Clock } from '@brinmoor/recordings';
import { maximumSearchTimeMs, minimumSearchTimeMs } from '../../core/limits';
import { isWithin } from '../isWithin';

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

/**
 * Halves a range around its middle, or makes it three times as long. Gives nothing when that is more than can be searched.
 *
 * @param moment where the user has gone, if anywhere: the shorter range has that too, if this one has it
 */
export function zoomRange(
  range: Range,
  isIn: boolean,
  clock: Clock,
  moment?: Date,
  now = new Date(),
): Range | undefined {
  const span = spanOf(range);
  const by = isIn ? -span / 4 : span;
  const { start, end } = move(range, -by, by);
  const zoomed = { start, end: isOnLaterDay(end, clock, now) ? lastHourOf(now, range.end, clock) : end };
  if (spanOf(zoomed) > maximumSearchTimeMs) return undefined;
  const missing = Math.max(0, minimumSearchTimeMs - spanOf(zoomed));
  const chosen = move(zoomed, -missing / 2, missing / 2);
  return isIn && isWithin(moment, range) ? moveTo(moment, chosen, range) : chosen;
}

/** Moves a range just so far that it holds a time, with some room around that as far as the wider one has it: at an end, nothing plays. */
function moveTo(time: Date, range: Range, { start, end }: Range): Range {
  const room = spanOf(range) / 10;
  const tooEarly = Math.min(+time + room, +end) - +range.end;
  const tooLate = Math.max(+time - room, +start) - +range.start;
  return move(range, Math.max(0, tooEarly) + Math.min(0, tooLate));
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
