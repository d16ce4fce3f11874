import type { Clock } from '@brinmoor/recordings';
import { uniq } from 'es-toolkit';
import { timeText } from '../libs/UiUtils';

const HOUR = 3_600_000;

/** Into how many parts the fine lines divide the way from one main line to the next. */
export const NUMBEROFSCALES = 5;

/** The main lines have a label, if there is room for it. */
export type ScaleLine = { time: number; isMain: boolean; label?: string };

/**
 * The lines between two times. They stand where the wall clock shows a multiple of their distance: an hour that it
 * skips has none, and one that it repeats has them twice.
 *
 * @param interval between two main lines, in milliseconds
 * @param linesPerLabel how many main lines share one label. The clock decides which has it, so that it stays in a drag.
 */
export function getScale(
  start: number,
  end: number,
  interval: number,
  clock: Clock,
  linesPerLabel = 1,
): ScaleLine[] {
  const distance = interval / NUMBEROFSCALES;
  const offsetAt = (time: number) => clock.offsetAt(new Date(time));

  // No clock changes twice within what the strip shows.
  const lines = uniq([offsetAt(start), offsetAt(end)]).flatMap((offset) => {
    const found: ScaleLine[] = [];
    const ahead = offset * HOUR;
    for (
      let shown = Math.ceil((start + ahead) / distance) * distance;
      shown <= end + ahead;
      shown += distance
    ) {
      const time = shown - ahead;
      if (offsetAt(time) !== offset) continue;
      const hasLabel = shown % (interval * linesPerLabel) === 0;
      found.push({
        time,
        isMain: shown % interval === 0,
        label: hasLabel ? timeText(new Date(time), false, clock).toLowerCase() : undefined,
      });
    }
    return found;
  });
  return lines.sort((one, other) => one.time - other.time);
}
