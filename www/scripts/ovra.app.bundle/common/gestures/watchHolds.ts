import { ignoreFinger } from './watchGestures';

type Ending = readonly [target: EventTarget, type: string];

/** What also ends a press or a drag: from now on nobody would hear that the finger or the key has gone. */
export const INTERRUPTIONS: readonly Ending[] = [
  [window, 'blur'],
  [document, 'visibilitychange'],
  [document, 'pause'],
];

/** What the panel or the page beneath would take for a tap, a swipe or a drag. */
const TOUCHES = ['pointerdown', 'mousedown', 'touchstart', 'touchend'];

const isHoldKey = ({ key }: KeyboardEvent) => key === ' ' || key === 'Enter';

/**
 * Calls `begin` when an element is pressed by a finger, the mouse or a key, and what `begin` returns once that press is
 * over, whatever ends it. Only the pointer or the key that has begun a press counts for it. All of it stays on the
 * element. The returned function ends the watch, and with it the press.
 */
export function watchHolds(element: HTMLElement, begin: () => () => void): () => void {
  const watching = new AbortController();
  let endPress: (() => void) | undefined;

  const press = (endings: readonly Ending[], isOwn: (event: Event) => boolean) => {
    if (endPress) return;
    const isOver = new AbortController();
    const finish = begin();
    endPress = () => {
      isOver.abort();
      endPress = undefined;
      finish();
    };
    for (const [target, type] of [...endings, ...INTERRUPTIONS]) {
      target.addEventListener(type, (event) => isOwn(event) && endPress?.(), isOver);
    }
  };

  const onPointerDown = ({ pointerId, isPrimary }: PointerEvent) => {
    if (isPrimary) ignoreFinger();
    // A finger would else belong to the icon beneath it, and be lost when that is drawn anew. A mouse may slip off.
    element.setPointerCapture(pointerId);
    press(
      [
        [element, 'pointerup'],
        [element, 'pointercancel'],
        [element, 'lostpointercapture'],
        [element, 'blur'],
      ],
      (event) => !(event instanceof PointerEvent) || event.pointerId === pointerId,
    );
  };

  const onKeyDown = (down: KeyboardEvent) => {
    if (!isHoldKey(down)) return;
    down.preventDefault(); // or the key would click as well, and scroll the page
    down.stopPropagation();
    if (down.repeat) return;
    press(
      [
        [element, 'keyup'],
        [element, 'blur'],
      ],
      (event) => !(event instanceof KeyboardEvent) || event.code === down.code,
    );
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
  element.addEventListener('keydown', onKeyDown, { signal });
  element.addEventListener('keyup', onKeyUp, { signal });
  element.addEventListener('contextmenu', suppress, { signal });
  element.addEventListener('dragstart', suppress, { signal });
  return () => {
    watching.abort();
    endPress?.();
  };
}
