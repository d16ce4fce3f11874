import type { PointerEvent as ReactPointerEvent } from 'react';
import { hasMoved } from '../../common/gestures/followFinger';
import { listenToPointer } from '../../common/gestures/listenToPointer';
import { swallowNextClick } from '../../common/gestures/watchGestures';

type DragReports = {
  onMove?(event: PointerEvent): void;
  /** The finger is lifted. It clicks nothing there. */
  onEnd?(event: PointerEvent): void;
};

/**
 * Follows the finger that has gone down, once it moves farther than it trembles. Call it in the capture phase, to hear
 * also of fingers on an action that keeps its presses to itself.
 */
export function followDrag({ nativeEvent: down }: ReactPointerEvent, reports: DragReports): void {
  if (!down.isPrimary || down.button !== 0) return;
  const following = new AbortController();
  const { signal } = following;
  let isDragged = false;

  const onMove = (event: PointerEvent) => {
    isDragged ||= hasMoved(down, event);
    if (isDragged) reports.onMove?.(event);
  };
  const onUp = (event: PointerEvent) => {
    following.abort();
    if (!isDragged && !hasMoved(down, event)) return;
    swallowNextClick();
    reports.onEnd?.(event);
  };
  listenToPointer(down, signal, {
    pointermove: onMove,
    pointerup: onUp,
    pointercancel: () => following.abort(),
  });
  // Where the end got lost, the next touch begins clean.
  const onDown = ({ isPrimary }: PointerEvent) => isPrimary && following.abort();
  window.addEventListener('pointerdown', onDown, { capture: true, signal });
}
