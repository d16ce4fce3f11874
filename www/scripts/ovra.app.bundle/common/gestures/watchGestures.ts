import { followFinger } from './followFinger';
import type { GestureHandlers } from './GestureEvent';
import { eventBuster } from './GhostEventBuster';
import { canBeHeld, findRoute, isControl, reportGesture } from './reportGesture';

/** After a hold or a swipe, the browser still makes a click of the same touch. Nobody means it. */
function swallowNextClick() {
  const isOver = new AbortController();
  const options = { capture: true, signal: isOver.signal };
  const swallow = (event: MouseEvent) => {
    if (event.detail === 0) return; // a key
    event.stopImmediatePropagation();
    event.preventDefault();
    isOver.abort();
  };
  window.addEventListener('click', swallow, options);
  window.addEventListener('pointerdown', () => isOver.abort(), options);
}

/** Phones make no click of a long press; a slow finger on a button means it all the same. */
function clickAfterLongPress(path: readonly EventTarget[], { clientX, clientY }: MouseEvent) {
  const button = path.find(isControl);
  if (!(button instanceof HTMLButtonElement)) return;
  button.click();
  eventBuster.addCoordinate(clientX, clientY); // where the browser does make one
}

let stopFollowing = () => {};

/** Lets the finger that is down make no gesture. */
export const ignoreFinger = (): void => stopFollowing();

function onPointerDown(down: PointerEvent) {
  const path = down.composedPath();
  const { target } = down;
  if (!down.isPrimary || down.button !== 0 || !(target instanceof Element)) return;
  // What was there when the finger came down is meant, even if it is drawn anew before the finger lifts.
  const route = findRoute(path);
  const isTouch = down.pointerType === 'touch';
  const report = (kind: keyof GestureHandlers, srcEvent: PointerEvent, speed?: number) => {
    const center = { x: srcEvent.clientX, y: srcEvent.clientY };
    return reportGesture({ kind, route, target, center, srcEvent, speed });
  };

  let isHeld = false;
  stopFollowing();
  stopFollowing = followFinger(down, {
    onTap(event) {
      if (report('onTap', event) && isTouch) eventBuster.addCoordinate(event.clientX, event.clientY);
    },
    onHold(event) {
      isHeld = report('onTapHold', event);
      if (isHeld) swallowNextClick();
    },
    onRelease(event) {
      if (!isHeld && isTouch) clickAfterLongPress(path, event);
    },
    onSwipe(event, velocity) {
      const isWanted = report(velocity < 0 ? 'onSwipeLeft' : 'onSwipeRight', event, Math.abs(velocity));
      if (isWanted) swallowNextClick(); // the mouse makes one
    },
  });
}

/** A key, or a screen reader, taps by a click without a pointer. */
function onClick(srcEvent: MouseEvent) {
  const { target } = srcEvent;
  if (!srcEvent.isTrusted || srcEvent.detail !== 0 || !(target instanceof Element)) return;
  const { x, y, width, height } = target.getBoundingClientRect();
  const center = { x: x + width / 2, y: y + height / 2 };
  reportGesture({ kind: 'onTap', route: findRoute(srcEvent.composedPath()), target, center, srcEvent });
}

/** A long press would open the browser's menu, and end the touch, shortly before it becomes a hold. */
function onContextMenu(event: MouseEvent) {
  const isTouch = event instanceof PointerEvent && event.pointerType === 'touch';
  if (isTouch && canBeHeld(event.composedPath())) event.preventDefault();
}

window.addEventListener('pointerdown', onPointerDown, true);
window.addEventListener('click', onClick, true);
window.addEventListener('contextmenu', onContextMenu, true);
