import { followPress, handOf, isSecondTap, swallowClick } from '@brinmoor/presses';
import { isFree } from './claimPress';
import { slopOf } from './onPress';

/** How long a press rests before it is a hold, in milliseconds: as long as phones take it. */
const HOLD_TIME = 500;

declare global {
  interface GlobalEventHandlersEventMap {
    /** A short press that stays where it is. */
    tap: PointerEvent;
    /** Comes in place of the second `tap`. */
    doubletap: PointerEvent;
    /**
     * A long press, while it still lasts. Whoever answers it calls `preventDefault()`, and then the press does nothing else.
     * A mouse can also be held: where only a finger should, ask `handOf`.
     */
    hold: PointerEvent;
  }
}

/** Presses that a recognizer has seen, so that those around it don't tell of them once more. */
const seen = new WeakSet<PointerEvent>();

/**
 * Tells of taps, double taps and holds inside of an element, by mouse, pen and finger. Each comes once, as an event `tap`,
 * `doubletap` or `hold` that has its place and rises from what was pressed, as a click does. Where a finger is held, the
 * browser's own `contextmenu` doesn't come; that of the secondary button and of the menu key does.
 */
export function recognizeGestures(element: HTMLElement, signal?: AbortSignal): void {
  // Else the browser waits after each tap for a second one, with which it would zoom the page.
  element.style.touchAction ||= 'manipulation';
  let lastTap: PointerEvent | undefined;
  let hold: (() => void) | undefined;

  const onRelease = (release: PointerEvent, press: PointerEvent) => {
    const isSecond = lastTap !== undefined && isSecondTap(lastTap, release);
    lastTap = isSecond ? undefined : release;
    tell(isSecond ? 'doubletap' : 'tap', press);
  };

  const onPointerDown = (press: PointerEvent) => {
    if (!isFree(press) || seen.has(press)) return;
    seen.add(press);
    hold = followRest(press, (release) => onRelease(release, press), signal);
  };

  // Some browsers send it during the hold, some after it and some never.
  const onContextMenu = (event: PointerEvent) => {
    if (handOf(event) !== 'finger') return;
    event.preventDefault();
    event.stopPropagation();
    hold?.();
  };
  element.addEventListener('pointerdown', onPointerDown, { signal });
  element.addEventListener('contextmenu', onContextMenu, { signal, capture: true });
}

const distance = (one: PointerEvent, other: PointerEvent): number =>
  Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY);

/**
 * Waits for what becomes of a press that rests.
 * @returns makes it a hold at once, where it isn't over yet
 */
function followRest(
  press: PointerEvent,
  onRelease: (release: PointerEvent) => void,
  signal?: AbortSignal,
): () => void {
  const over = new AbortController();
  const hold = () => {
    if (over.signal.aborted) return;
    over.abort();
    if (tell('hold', press)) swallowClick();
  };
  // A busy page gets round to its timers before it hears what the pointer has done meanwhile, but not to drawing.
  const rest = setTimeout(() => requestAnimationFrame(hold), press.timeStamp + HOLD_TIME - performance.now());
  over.signal.addEventListener('abort', () => clearTimeout(rest));

  followPress(press, {
    isAlone: true,
    onMove: (event) => distance(press, event) >= slopOf(press) && over.abort(),
    onEnd(release) {
      over.abort();
      if (release) onRelease(release);
    },
    signal: over.signal,
  });
  signal?.addEventListener('abort', () => over.abort(), { signal: over.signal });
  return hold;
}

/** Tells whoever listens, and gives whether somebody has answered. */
function tell(name: 'tap' | 'doubletap' | 'hold', press: PointerEvent): boolean {
  const { clientX, clientY, pointerId, pointerType, ctrlKey, altKey, shiftKey, metaKey } = press;
  const place = { clientX, clientY, pointerId, pointerType, ctrlKey, altKey, shiftKey, metaKey };
  const event = new PointerEvent(name, { ...place, bubbles: true, cancelable: true });
  return press.target?.dispatchEvent(event) === false;
}
