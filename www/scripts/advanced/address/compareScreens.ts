import { panelCount } from '../core/limits';
import type { LiveScreen, Screen } from './Screen';

/** Whether live video has been arranged anew. Whoever enlarges a camera, or listens, only looks closely at what is there. */
export const isRearranged = (before: Screen, now: Screen): boolean =>
  before.mode === 'live' && now.mode === 'live' && describe(before) !== describe(now);

const describe = ({ layout, items }: LiveScreen): string => JSON.stringify([layout, items]);

/** Whether the user would want the screen before back: after another mode, another layout, or several panels at once. */
export function isReplaced(before: Screen, now: Screen): boolean {
  if (before.mode !== 'live' || now.mode !== 'live') return before.mode !== now.mode;
  const contentOf = ({ items }: LiveScreen, index: number) =>
    JSON.stringify(items.find(({ panel }) => panel === index));
  const panels = [...Array(panelCount).keys()];
  const changed = panels.filter((panel) => contentOf(before, panel) !== contentOf(now, panel));
  return before.layout !== now.layout || changed.length > 1;
}
