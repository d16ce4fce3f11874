import { followPress, swallowClick } from '@brinmoor/presses';
import type { PointerEvent as ReactPointerEvent } from 'react';
import { hasMoved } from '../../common/gestures/followFinger';

type DragReports = {
  onMove?(event: PointerEvent): void;
  /** The finger is lifted. It clicks nothing there. */
  onEnd?(event: PointerEvent): void;
};

/**
 * Follows the finger that has gone down, once it moves farther than it trembles. Call it in the capture phase, to hear
 * also of fingers on an action that keeps its presses to itself.
 */
export function followDrag(
  { nativeEvent: down, currentTarget: source }: ReactPointerEvent,
  reports: DragReports,
): void {
  if (!down.isPrimary || down.button !== 0) return;
  let isDragged = false;

  const onMove = (event: PointerEvent) => {
    isDragged ||= hasMoved(down, event);
    if (isDragged) reports.onMove?.(event);
  };
  const onEnd = (event: PointerEvent | undefined) => {
    if (!event || (!isDragged && !hasMoved(down, event))) return;
    swallowClick();
    reports.onEnd?.(event);
  };
  followPress(down, { source, onMove, onEnd });
}
