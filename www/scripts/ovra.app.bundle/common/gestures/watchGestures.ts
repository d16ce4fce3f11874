import { handOf, swallowClick } from '@brinmoor/presses';
import { followFinger } from './followFinger';
import { GestureEvent } from './GestureEvent';
import { eventBuster } from './GhostEventBuster';
import { stopsScrolling } from './stopsScrolling';

/** The innermost thing around an element that can be operated by itself. */
export const findControl = (element: Element): Element | null =>
  element.closest('a[href], button:not([aria-disabled="true"]), input, select, textarea');

/** Phones make no click of a long press; a slow finger on a button means it all the same. */
function clickAfterLongPress(target: Element, { clientX, clientY }: PointerEvent) {
  const control = findControl(target);
  if (!(control instanceof HTMLButtonElement)) return;
  control.click();
  eventBuster.addCoordinate(clientX, clientY); // where the browser does make one
}

let stopFollowing = () => {};

/** Lets the finger that is down make no gesture. */
export const ignoreFinger = (): void => stopFollowing();

function onPointerDown(down: PointerEvent) {
  const { target } = down;
  if (!down.isPrimary || down.button !== 0 || !(target instanceof Element)) return;
  stopFollowing();
  const hand = handOf(down);
  if (!hand) return; // the click of a screen reader comes next
  const isMouse = hand === 'mouse';
  if (!isMouse && stopsScrolling(down)) return;

  const path = down.composedPath();
  /** Returns whether somebody looks for such gestures there. */
  const report = (kind: GestureEvent['kind'], event: PointerEvent, speed?: number) => {
    const gesture = new GestureEvent(kind, { x: event.clientX, y: event.clientY }, event, speed);
    // A part that has been drawn anew under the finger is gone from the page, but not what it was a part of.
    path.find((element) => element instanceof Element && element.isConnected)?.dispatchEvent(gesture);
    return gesture.isWanted;
  };

  const onTap = (event: PointerEvent) => {
    if (report('onTap', event) && !isMouse) eventBuster.addCoordinate(event.clientX, event.clientY);
  };
  let isHeld = false;
  stopFollowing = followFinger(down, {
    onTap,
    onHold(event) {
      isHeld = report('onTapHold', event);
      if (isHeld) swallowClick();
    },
    onRelease(event) {
      if (isHeld) return;
      if (isMouse) onTap(event);
      else clickAfterLongPress(target, event);
    },
    onSwipe(event, velocity) {
      const isWanted = report(velocity < 0 ? 'onSwipeLeft' : 'onSwipeRight', event, Math.abs(velocity));
      if (isWanted) swallowClick(); // the mouse makes one
    },
  });
}

/** A key, or a screen reader, taps by a click without a pointer. */
function onClick(click: MouseEvent) {
  const { target } = click;
  if (handOf(click) || !(target instanceof Element)) return;
  const { x, y, width, height } = target.getBoundingClientRect();
  target.dispatchEvent(new GestureEvent('onTap', { x: x + width / 2, y: y + height / 2 }, click));
}

/** A right click, and the key for menus, ask for what a hold brings. */
function onContextMenu(event: MouseEvent) {
  const { target, clientX: x, clientY: y } = event;
  if (!(target instanceof Element)) return;
  if (handOf(event) === 'finger') {
    // A long press would open the browser's menu, and end the touch, shortly before it becomes a hold.
    if (target.closest('[data-held]')) event.preventDefault();
    return;
  }
  stopFollowing();
  target.dispatchEvent(new GestureEvent('onTapHold', { x, y }, event));
}

window.addEventListener('pointerdown', onPointerDown, true);
window.addEventListener('click', onClick, true);
window.addEventListener('contextmenu', onContextMenu, true);
