import { uniq } from 'es-toolkit';
import { toTextOffset } from '../libs/search/SearchUtils';
import { timeText } from '../libs/UiUtils';

const MINUTE = 60_000;

/** Into how many parts the fine lines divide the way from one main line to the next. */
export const NUMBEROFSCALES = 5;

/** The main lines have a label. */
export type ScaleLine = { time: number; label?: string };

/**
 * The lines between two times. They stand where the wall clock shows a multiple of their distance: an hour that it
 * skips has none, and one that it repeats has them twice.
 *
 * @param interval between two main lines, in milliseconds
 * @param gmtOffset in hours; without one the device's own clock counts
 */
export function getScale(start: number, end: number, interval: number, gmtOffset?: number): ScaleLine[] {
  const distance = interval / NUMBEROFSCALES;
  const offsetAt = (time: number) => toTextOffset(gmtOffset) ?? -new Date(time).getTimezoneOffset();

  // No clock changes twice within what the strip shows.
  const lines = uniq([offsetAt(start), offsetAt(end)]).flatMap((offset) => {
    const found: ScaleLine[] = [];
    const ahead = offset * MINUTE;
    for (
      let clock = Math.ceil((start + ahead) / distance) * distance;
      clock <= end + ahead;
      clock += distance
    ) {
      const time = clock - ahead;
      if (offsetAt(time) !== offset) continue;
      const isMain = clock % interval === 0;
      found.push(isMain ? { time, label: timeText(new Date(time), false, offset).toLowerCase() } : { time });
    }
    return found;
  });
  return lines.sort((one, other) => one.time - other.time);
}
