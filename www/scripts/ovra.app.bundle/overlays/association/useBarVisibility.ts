import { wasByHand } from '@brinmoor/presses';
import { useEffect, useState } from 'react';
import { UxConstants } from '../../libs/UxConstants';

type Visibility = {
  isShown: boolean;
  /** Another record each time the bar is given some more seconds; none while it is to stay. */
  countdown?: object;
};

type BarVisibility = {
  /** Whether the bar is one that hides, and nothing on it calls for attention. */
  mayHide: boolean;
  /** Whether it stays at first, even so. */
  staysAtFirst: boolean;
  /** It never goes while somebody uses it, nor shortly after. */
  isInUse: boolean;
};

/** Whether the bar of the panel in focus is shown, and a function that shows or hides it. */
export function useBarVisibility({
  mayHide,
  staysAtFirst,
  isInUse,
}: BarVisibility): [isShown: boolean, toggle: () => void] {
  // A screen reader goes through the bar without a touch or the focus, and so nobody knows how long it takes.
  const next = (isShown: boolean, hasCountdown: boolean): Visibility =>
    hasCountdown && wasByHand() ? { isShown, countdown: {} } : { isShown };
  const [visibility, setVisibility] = useState(() => next(true, mayHide && !staysAtFirst));
  const { isShown, countdown } = visibility;

  const [couldHide, setCouldHide] = useState(mayHide);
  if (mayHide !== couldHide) {
    setCouldHide(mayHide);
    if (mayHide) setVisibility(next(isShown, true));
  }
  useEffect(() => {
    if (!countdown || isInUse) return;
    const timer = setTimeout(() => setVisibility({ isShown: false }), UxConstants.timeout.slow);
    return () => clearTimeout(timer);
  }, [countdown, isInUse]);

  return [isShown, () => setVisibility(next(!isShown, !isShown && mayHide))];
}
