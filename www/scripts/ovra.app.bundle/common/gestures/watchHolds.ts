import { followPress, handOf } from '@brinmoor/presses';
import { ignoreFinger } from './watchGestures';

/** How long a press lasts that has no hand to end it, such as that of a screen reader. */
export type HandlessPress = 'briefly' | 'until the next';

/** Milliseconds. */
const BRIEF = 500;

/** What the panel or the page beneath would take for a tap, a swipe or a drag. */
const TOUCHES = ['pointerdown', 'mousedown', 'touchstart', 'touchend'];

const isHoldKey = ({ key }: KeyboardEvent) => key === ' ' || key === 'Enter';

/**
 * Calls `begin` when an element is pressed by a finger, the mouse or a key, and what `begin` returns once that press is
 * over, whatever ends it. Only the pointer or the key that has begun a press counts for it. All of it stays on the
 * element. The returned function ends the watch, and with it the press.
 */
export function watchHolds(
  element: HTMLElement,
  begin: () => () => void,
  handlessPress: HandlessPress = 'briefly',
): () => void {
  const watching = new AbortController();
  let endPress: (() => void) | undefined;

  const press = (down: PointerEvent | KeyboardEvent, lasts?: number) => {
    if (endPress) return;
    const isOver = new AbortController();
    const { signal } = isOver;
    const finish = begin();
    const end = () => {
      clearTimeout(timer);
      isOver.abort();
      endPress = undefined;
      finish();
    };
    const timer = lasts === undefined ? undefined : setTimeout(end, lasts);
    endPress = end;
    followPress(down, { source: element, onEnd: end, signal });
    element.addEventListener('blur', end, { signal });
  };

  const onPointerDown = (down: PointerEvent) => {
    if (!handOf(down)) return; // its click comes next
    if (down.isPrimary) ignoreFinger();
    if (down.defaultPrevented) return; // the second half of a double tap, whose first has brought this up
    // A finger would else belong to the icon beneath it, and be lost when that is drawn anew. A mouse may slip off.
    element.setPointerCapture(down.pointerId);
    press(down);
  };

  const onClick = (click: PointerEvent) => {
    if (handOf(click)) return;
    if (endPress) endPress();
    else press(click, handlessPress === 'briefly' ? BRIEF : undefined);
  };

  const onKeyDown = (down: KeyboardEvent) => {
    if (!isHoldKey(down)) return;
    down.preventDefault(); // or the key would click as well, and scroll the page
    down.stopPropagation();
    if (!down.repeat) press(down);
  };

  const onKeyUp = (up: KeyboardEvent) => {
    if (!isHoldKey(up)) return;
    up.preventDefault();
    up.stopPropagation();
  };

  // No menu for a long press, and no dragging of pictures, which would take the pointer away.
  const suppress = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };

  const { signal } = watching;
  for (const type of TOUCHES) {
    element.addEventListener(type, (event) => event.stopPropagation(), { passive: true, signal });
  }
  element.addEventListener('pointerdown', onPointerDown, { signal });
  element.addEventListener('click', onClick, { signal });
  element.addEventListener('keydown', onKeyDown, { signal });
  element.addEventListener('keyup', onKeyUp, { signal });
  element.addEventListener('contextmenu', suppress, { signal });
  element.addEventListener('dragstart', suppress, { signal });
  return () => {
    watching.abort();
    endPress?.();
  };
}
