import type { PointerEvent } from 'react';

/** Calls back once the finger, or the button of the mouse, is up. A finger that scrolls is still down. */
export function whenLifted({ pointerType }: PointerEvent, callback: () => void): void {
  const types = pointerType === 'touch' ? ['touchend', 'touchcancel'] : ['pointerup', 'pointercancel'];
  const isOver = new AbortController();
  const onLift = () => {
    isOver.abort();
    callback();
  };
  for (const type of types) window.addEventListener(type, onLift, { capture: true, signal: isOver.signal });
}
