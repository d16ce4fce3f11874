/*
 * Passes a player's props on to its group in separate layout effects, so that a new listener
 * doesn't set the range again.
 */
import { useLayoutEffect } from 'react';
import type { SearchGroup } from '../groups/SearchGroup';

type SearchProps = { start?: Date; end?: Date; isRetrieving?: boolean; onTimeUpdate?: (time: Date) => void };

/** Hands a group of recorded video its range and its listener, and stops it when it goes away. */
export function useSearchGroup(
  group: SearchGroup | undefined,
  { start, end, isRetrieving = false, onTimeUpdate }: SearchProps,
): void {
  // Numbers, because a new Date of the same time would count as a change and set the range again.
  const from = start?.getTime();
  const until = end?.getTime();

  useLayoutEffect(() => {
    if (!group) return;
    group.onTimeUpdate = onTimeUpdate;
    return () => {
      group.onTimeUpdate = undefined;
    };
  }, [group, onTimeUpdate]);

  useLayoutEffect(() => {
    if (group) group.isRetrieving = isRetrieving;
  }, [group, isRetrieving]);

  useLayoutEffect(() => {
    if (from !== undefined && until !== undefined) group?.setRange(from, until);
  }, [group, from, until]);

  // Depends on the group alone: other props may change without stopping it.
  useLayoutEffect(() => () => group?.stop(), [group]);
}
