import { type MouseEvent, useCallback, useEffectEvent, useState } from 'react';
import './useHold.css'; // the build leaves out a CSS module whose names nobody uses
import { type HandlessPress, watchHolds } from './watchHolds';

type HoldHandlers = {
  /** Called the moment a finger, the mouse, Space or Enter goes down. Without it, nothing can be held. */
  onPress?: (() => void) | undefined;
  /** Called exactly once for each `onPress`, however the press ends: that of the drawing in which it began. */
  onPressUp?: (() => void) | undefined;
  /** How long the press of a screen reader lasts. */
  handlessPress?: HandlessPress;
};

const keepClick = (event: MouseEvent) => event.stopPropagation();

/**
 * For what acts while it is held, such as a camera that turns. Spread `holdProps` on the element, best a button. To
 * disable it, leave `onPress` away: that ends the press as well.
 */
export function useHold({ onPress, onPressUp, handlessPress }: HoldHandlers) {
  const [isHeld, setIsHeld] = useState(false);
  const begin = useEffectEvent(() => {
    onPress?.();
    setIsHeld(true);
    return () => {
      setIsHeld(false);
      onPressUp?.();
    };
  });
  // React gives null to whoever returns no way to detach, so never here.
  const ref = useCallback(
    (element: HTMLElement | null) => (element ? watchHolds(element, begin, handlessPress) : undefined),
    [handlessPress],
  );
  const holdProps = {
    ref,
    onClick: keepClick,
    'data-holdable': true,
    'data-pressed': isHeld || undefined, // every button shows its press by that
  };
  return { isHeld, holdProps: onPress ? holdProps : {} };
}
