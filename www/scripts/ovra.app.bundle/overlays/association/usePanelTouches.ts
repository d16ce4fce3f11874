import { followPress } from '@brinmoor/presses';
import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import { GestureEvent } from '../../common/gestures/GestureEvent';
import { UxConstants } from '../../libs/UxConstants';

/**
 * Follows the fingers on the panel in focus, also on its picture, which doesn't lie inside its overlays.
 *
 * @param part something in the panel
 * @param onTap called for a tap on the picture
 * @returns whether a finger is on the panel
 */
export function usePanelTouches(part: RefObject<HTMLElement | null>, onTap: () => void): boolean {
  const [isTouched, setIsTouched] = useState(false);
  const tap = useEffectEvent(onTap);
  useEffect(() => {
    const panel = part.current?.closest('[data-expanded]');
    if (!panel) return;
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    const fingers = new Set<number>();
    const since = performance.now();
    const onGesture = (event: Event) => {
      const isOnPicture = event.target instanceof Element && event.target.matches('[data-slot]');
      // The second half of a double tap, whose first has brought the panel into focus, means nothing.
      const isMeant = event.timeStamp - since > UxConstants.timeout.fast;
      if (event instanceof GestureEvent && event.kind === 'onTap' && isOnPicture && isMeant) tap();
    };
    const follow = (down: Event) => {
      if (!(down instanceof PointerEvent)) return;
      fingers.add(down.pointerId);
      setIsTouched(true);
      const onEnd = () => {
        fingers.delete(down.pointerId);
        setIsTouched(fingers.size > 0);
      };
      followPress(down, { source: panel, onEnd, signal: listening.signal });
    };
    panel.addEventListener('gesture', onGesture, options);
    panel.addEventListener('pointerdown', follow, options);
    return () => listening.abort();
  }, [part]);
  return isTouched;
}
