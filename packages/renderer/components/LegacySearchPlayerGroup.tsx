import { type ReactNode, type Ref, useImperativeHandle, useLayoutEffect, useMemo, useState } from 'react';
import type { LegacySearchPlayerGroupHandle } from '../groups/handles';
import { LegacyGroup } from '../groups/LegacyGroup';
import { RecorderSearch } from '../groups/RecorderSearch';
import { GroupContext } from './contexts';
import type { PlayerGroupProps } from './PlayerGroup';
import { useSearchGroup } from './useSearchGroup';

export type LegacySearchPlayerGroupProps = Pick<
  PlayerGroupProps,
  'isRetrieving' | 'speed' | 'onTimeUpdate'
> & {
  start: Date;
  end: Date;
  /** The address of the web service, ending in "/". */
  host: string;
  /** The recorder's search. To seek, open a new one. */
  searchId: string | number;
  ref?: Ref<LegacySearchPlayerGroupHandle>;
  children?: ReactNode;
};

/** The group for recorded video of web services before 9.7, which can't be asked for a frame by its time. */
export function LegacySearchPlayerGroup({
  host,
  searchId,
  speed,
  ref,
  children,
  ...range
}: LegacySearchPlayerGroupProps) {
  const [group] = useState(() => new LegacyGroup(range.start.getTime()));
  const search = useMemo(() => new RecorderSearch(host, searchId), [host, searchId]);

  useSearchGroup(group, range);
  useLayoutEffect(() => group.play(search, Math.max(0, speed)), [group, search, speed]);
  useImperativeHandle(
    ref,
    () => ({
      clock: group.clock,
      stepForward: () => void group.step(1),
      stepBackward: () => void group.step(-1),
    }),
    [group],
  );

  return <GroupContext value={group}>{children}</GroupContext>;
}
