import type { PointerEvent as ReactPointerEvent } from 'react';
import { hasMoved } from '../../common/gestures/followFinger';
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
  const options = { capture: true, signal: following.signal };
  let isDragged = false;

  const onEvent = (event: Event) => {
    if (!(event instanceof PointerEvent) || event.pointerId !== down.pointerId) return;
    isDragged ||= hasMoved(down, event);
    if (event.type === 'pointermove') {
      if (isDragged) reports.onMove?.(event);
      return;
    }
    following.abort();
    if (!isDragged || event.type !== 'pointerup') return;
    swallowNextClick();
    reports.onEnd?.(event);
  };
  for (const type of ['pointermove', 'pointerup', 'pointercancel']) {
    window.addEventListener(type, onEvent, options);
    // An element that is taken off the page keeps its finger, and the window hears no more of it.
    down.target?.addEventListener(type, onEvent, options);
  }
  // Where the end got lost, the next touch begins clean.
  window.addEventListener('pointerdown', ({ isPrimary }) => isPrimary && following.abort(), options);
}
