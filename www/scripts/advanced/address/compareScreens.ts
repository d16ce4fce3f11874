import { panelCount } from '../core/limits';
import type { LiveScreen, Screen } from './Screen';

/** Whether live video has been arranged anew. Whoever enlarges a camera, or listens, only looks closely at what is there. */
export const isRearranged = (before: Screen | undefined, now: Screen): boolean =>
  findChanges(before, now).length > 0;

/**
 * Whether the user would want the screen before back: after another mode, another layout, several panels at once, or what has come in the
 * place of the only camera that was seen.
 */
export function isReplaced(before: Screen | undefined, now: Screen): boolean {
  if (before?.mode !== 'live' || now.mode !== 'live') return before !== undefined && before.mode !== now.mode;
  const [changed, ...others] = findChanges(before, now);
  const seenAlone = now.zoomedPanel ?? (now.layout?.length === 1 ? 0 : undefined);
  const hadContent = before.items.some(({ panel }) => panel === changed);
  return others.length > 0 || (changed !== undefined && changed === seenAlone && hadContent);
}

/** The panels of live video that have something else. With another layout, all do. */
function findChanges(before: Screen | undefined, now: Screen): readonly number[] {
  if (before?.mode !== 'live' || now.mode !== 'live') return [];
  const panels = [...Array(panelCount).keys()];
  if (JSON.stringify(before.layout) !== JSON.stringify(now.layout)) return panels;
  const contentOf = ({ items }: LiveScreen, index: number) =>
    JSON.stringify(items.find(({ panel }) => panel === index));
  return panels.filter((panel) => contentOf(before, panel) !== contentOf(now, panel));
}
