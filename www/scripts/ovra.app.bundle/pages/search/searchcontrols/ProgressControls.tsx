import type { Metadata } from '../../../libs/search/Metadata';
import { ScrollableTimeLine } from '../../../timeline/ScrollableTimeLine';
import type { JumpTimer } from './JumpTimer';

type ProgressControlsProps = Pick<JumpTimer, 'clearTimer'> & { metadata: Metadata; locked: boolean };

/** Shows and moves the time. Where part of the search can't be played, the user can still look around. */
export const ProgressControls = ({ metadata, locked, clearTimer }: ProgressControlsProps) => (
  <ScrollableTimeLine metadata={metadata} disabled={locked} clearTimer={clearTimer} />
);
