import { panelCount } from '../core/limits';
import type { LiveScreen, Screen } from './Screen';

/** Whether live video has been arranged anew. Whoever enlarges a camera, or listens, only looks closely at what is there. */
export const isRearranged = (before: Screen | undefined, now: Screen): boolean =>
  countChanges(before, now) > 0;

/** Whether the user would want the screen before back: after another mode, another layout, or several panels at once. */
export const isReplaced = (before: Screen | undefined, now: Screen): boolean =>
  before !== undefined && (before.mode !== now.mode || countChanges(before, now) > 1);

/** How many panels of live video have something else. With another layout, all do. */
function countChanges(before: Screen | undefined, now: Screen): number {
  if (before?.mode !== 'live' || now.mode !== 'live') return 0;
  if (JSON.stringify(before.layout) !== JSON.stringify(now.layout)) return panelCount;
  const contentOf = ({ items }: LiveScreen, index: number) =>
    JSON.stringify(items.find(({ panel }) => panel === index));
  const panels = [...Array(panelCount).keys()];
  return panels.filter((panel) => contentOf(before, panel) !== contentOf(now, panel)).length;
}
