import type { Stretches } from '@brinmoor/recordings';
import type { MetadataItem } from '../libs/search/Metadata';
import { columnAt, timeAt, type View } from './view';

type Kind = 'freeRun' | 'event';

/** Neighbouring columns that show the same, counted from the left edge of the view. */
export type Run = { kind: Kind; start: number; end: number };

/**
 * Which columns show that something was recorded. Where an event meets what was recorded all the time, as that of a copy
 * in the cloud does, the columns are the event's alone.
 *
 * @param narrowest in columns. What is shorter is drawn as long as that, so that nobody overlooks it; a shorter gap isn't
 *   drawn
 */
export function findRuns(item: MetadataItem, view: View, narrowest: number): Run[] {
  const columns = new Array<Kind | undefined>(view.columns).fill(undefined);
  const [start, end] = [timeAt(view, -narrowest), timeAt(view, view.columns)];
  const mark = (kind: Kind, stretches: Stretches) => {
    for (const stretch of stretches.within(start, end, narrowest * view.msPerColumn)) {
      const from = columnAt(view, stretch.start);
      const to = Math.max(columnAt(view, stretch.end), from + narrowest);
      columns.fill(kind, Math.max(0, from), Math.max(0, to));
    }
  };
  const { freeRun, activity } = item.getStretches();
  mark('freeRun', freeRun);
  mark('event', activity);

  const runs: Run[] = [];
  for (const [column, kind] of columns.entries()) {
    const last = runs.at(-1);
    if (last?.kind === kind && last?.end === column) last.end++;
    else if (kind) runs.push({ kind, start: column, end: column + 1 });
  }
  return runs;
}
