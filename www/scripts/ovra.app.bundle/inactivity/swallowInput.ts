import { noop } from 'es-toolkit';
import { followFinger } from '../common/gestures/followFinger';
import { eventBuster } from '../common/gestures/GhostEventBuster';

/** Keeps the tap, the key or the back press that takes a notice away from acting on what lies beneath it. */
export function swallowInput(event: Event): void {
  if (event.type === 'backbutton') event.stopImmediatePropagation();
  if (event.type === 'keydown') event.preventDefault();
  if (event.type === 'pointerdown' && event instanceof PointerEvent) swallowClick(event);
}

function swallowClick(down: PointerEvent): void {
  const { target } = down;
  const onLift = ({ clientX, clientY }: PointerEvent) => {
    // What is still there lay above the notice, and was meant.
    if (target instanceof Element && !target.isConnected) eventBuster.addCoordinate(clientX, clientY);
  };
  followFinger(down, { onTap: onLift, onRelease: onLift, onHold: noop, onSwipe: noop });
}
