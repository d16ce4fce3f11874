import { type ReactNode, type Ref, useImperativeHandle, useLayoutEffect, useState } from 'react';
import type { PlayerGroupHandle } from '../groups/handles';
import { LiveGroup } from '../groups/LiveGroup';
import { RecordedGroup } from '../groups/RecordedGroup';
import { GroupContext } from './contexts';
import { useSearchGroup } from './useSearchGroup';

export type PlayerGroupProps = {
  /** The recorded range; without it the group plays live video. */
  start?: Date;
  end?: Date;
  /** 1 plays as it happened, 0 stops every stream. */
  speed: number;
  /**
   * Of recorded video: whether its web service is still fetching frames from the recorder. Until then, one that it doesn't have is
   * awaited, and not taken for a gap.
   */
  isRetrieving?: boolean;
  /** Of recorded video: a few times a second while it plays, and at once after a seek or step. */
  onTimeUpdate?: (time: Date) => void;
  ref?: Ref<PlayerGroupHandle>;
  children?: ReactNode;
};

/** Keeps the players below it in step. It draws no element of its own. */
export function PlayerGroup({
  start,
  end,
  isRetrieving,
  speed,
  onTimeUpdate,
  ref,
  children,
}: PlayerGroupProps) {
  const createGroup = () => (start && end ? new RecordedGroup(start.getTime()) : new LiveGroup());
  const [group, setGroup] = useState(createGroup);
  if (group.kind !== (start && end ? 'recorded' : 'live')) setGroup(createGroup);
  const recorded = group.kind === 'recorded' ? group : undefined;

  useSearchGroup(recorded, { start, end, isRetrieving, onTimeUpdate });
  useLayoutEffect(() => group.setSpeed(Math.max(0, speed)), [group, speed]);
  useImperativeHandle(
    ref,
    () => ({
      clock: recorded?.clock,
      seekToTime: (time) => recorded?.seek(time.getTime()),
      stepForward: () => recorded?.step(1),
      stepBackward: () => recorded?.step(-1),
    }),
    [recorded],
  );

  return <GroupContext value={group}>{children}</GroupContext>;
}
