import { uniq } from 'es-toolkit';
import { toTextOffset } from '../libs/search/SearchUtils';
import { timeText } from '../libs/UiUtils';

const MINUTE = 60_000;

/** Into how many parts the fine lines divide the way from one main line to the next. */
export const NUMBEROFSCALES = 5;

/** The main lines have a label, if there is room for it. */
export type ScaleLine = { time: number; isMain: boolean; label?: string };

/**
 * The lines between two times. They stand where the wall clock shows a multiple of their distance: an hour that it
 * skips has none, and one that it repeats has them twice.
 *
 * @param interval between two main lines, in milliseconds
 * @param gmtOffset in hours; without one the device's own clock counts
 * @param linesPerLabel how many main lines share one label. The clock decides which has it, so that it stays in a drag.
 */
export function getScale(
  start: number,
  end: number,
  interval: number,
  gmtOffset?: number,
  linesPerLabel = 1,
): ScaleLine[] {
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
      const hasLabel = clock % (interval * linesPerLabel) === 0;
      found.push({
        time,
        isMain: clock % interval === 0,
        label: hasLabel ? timeText(new Date(time), false, offset).toLowerCase() : undefined,
      });
    }
    return found;
  });
  return lines.sort((one, other) => one.time - other.time);
}
