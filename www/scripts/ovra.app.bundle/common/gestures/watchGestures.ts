import { followFinger } from './followFinger';
import { eventBuster } from './GhostEventBuster';
import { canBeHeld, isControl, reportGesture } from './reportGesture';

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
  if (!down.isPrimary || down.button !== 0) return;
  const path = down.composedPath();
  const isTouch = down.pointerType === 'touch';
  let isHeld = false;
  stopFollowing();
  stopFollowing = followFinger(down, {
    onTap(srcEvent) {
      const isWanted = reportGesture({ kind: 'onTap', path, srcEvent });
      if (isWanted && isTouch) eventBuster.addCoordinate(srcEvent.clientX, srcEvent.clientY);
    },
    onHold(srcEvent) {
      isHeld = reportGesture({ kind: 'onTapHold', path, srcEvent });
      if (isHeld) swallowNextClick();
    },
    onRelease(srcEvent) {
      if (!isHeld && isTouch) clickAfterLongPress(path, srcEvent);
    },
    onSwipe(srcEvent, velocity) {
      const kind = velocity < 0 ? 'onSwipeLeft' : 'onSwipeRight';
      const isWanted = reportGesture({ kind, path, srcEvent, speed: Math.abs(velocity) });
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
  reportGesture({ kind: 'onTap', path: srcEvent.composedPath(), srcEvent, center });
}

/** A long press would open the browser's menu, and end the touch, shortly before it becomes a hold. */
function onContextMenu(event: MouseEvent) {
  const isTouch = event instanceof PointerEvent && event.pointerType === 'touch';
  if (isTouch && canBeHeld(event.composedPath())) event.preventDefault();
}

window.addEventListener('pointerdown', onPointerDown, true);
window.addEventListener('click', onClick, true);
window.addEventListener('contextmenu', onContextMenu, true);
