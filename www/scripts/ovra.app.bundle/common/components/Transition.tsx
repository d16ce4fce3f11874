import { type ReactElement, useState } from 'react';
import { useTimeout } from '../../libs/useTimeout';

type TransitionProps = {
  children?: ReactElement;
  /** How long the child is kept once it is no longer given, in milliseconds. */
  leaveTime: number;
  /** Draws the movements: the block comes with its child, and has `data-leaving` before it goes. */
  className?: string;
};

/** Keeps its last child in sight while that moves away. A child that is leaving can't be operated any more. */
export function Transition({ children, leaveTime, className }: TransitionProps) {
  const [kept, setKept] = useState(children);
  if (children && children !== kept) setKept(children);
  const leaving = children ? undefined : kept;
  useTimeout(leaving, leaveTime, () => setKept(undefined));

  if (!kept) return null;
  return (
    <div className={className} data-leaving={leaving && true} inert={Boolean(leaving)}>
      {kept}
    </div>
  );
}
