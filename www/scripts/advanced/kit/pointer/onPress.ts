import { followPress, handOf, swallowClick } from '@brinmoor/presses';
import { endWithEscape } from '../escape';
import { isFree } from './claimPress';

/** How far a press may wander and still be a click, in pixels: no hand is quite still, and a finger is broad. */
export const slopOf = (press: PointerEvent): number => (handOf(press) === 'mouse' ? 4 : 10);

/** Where the pointer is in the window, and how far it has come since the press. In pixels. */
export type Step = { readonly x: number; readonly y: number; readonly dx: number; readonly dy: number };

/** What becomes of a press that moves. Without a move nothing of it is called, and the press stays a click. */
export type Movement = {
  /** Whose removal from the page ends the movement. Without it, that is the element that was asked. */
  source?: Element;
  onStart?(): void;
  onStep(step: Step): void;
  /** Comes once. `isDone` is false after Escape, a second finger, a lost pointer or the removal of the element. */
  onEnd(isDone: boolean): void;
};

type Options = {
  /** A finger that goes up or down scrolls, and only one that goes sideways moves. */
  isInList?: boolean;
  signal?: AbortSignal;
};

/** Presses that an element has taken, so that those around it leave them alone. */
const taken = new WeakSet<PointerEvent>();

/**
 * Follows every press on an element that moves, by mouse, pen or finger. `begin` may decline a press by giving nothing;
 * then an element around this one may take it. An abort of the signal also ends a movement.
 */
export function onPress(
  element: HTMLElement,
  begin: (press: PointerEvent) => Movement | undefined,
  { isInList = false, signal }: Options = {},
): void {
  element.style.touchAction = isInList ? 'pan-y' : 'none';
  element.addEventListener(
    'pointerdown',
    (press) => {
      if (!isFree(press) || taken.has(press) || isInField(press)) return;
      const movement = begin(press);
      if (!movement) return;
      taken.add(press);
      const isWelcome = ({ dx, dy }: Step) =>
        !isInList || handOf(press) === 'mouse' || Math.abs(dx) > Math.abs(dy);
      follow(press, { source: element, ...movement }, isWelcome, signal);
    },
    { signal },
  );
}

/** There a press chooses text, or moves what the browser itself has drawn. */
const isInField = ({ target }: Event): boolean =>
  target instanceof Element && target.closest('input, select, textarea, [contenteditable]') !== null;

/** @param isWelcome whether the first step that is more than a click may begin the movement */
function follow(
  press: PointerEvent,
  movement: Movement & { source: Element },
  isWelcome: (step: Step) => boolean,
  signal?: AbortSignal,
): void {
  const { pointerId } = press;
  const root = document.documentElement;
  const over = new AbortController();
  let leaveEscape: (() => void) | undefined;

  const end = (isDone: boolean) => {
    if (over.signal.aborted) return;
    over.abort();
    if (!leaveEscape) return;
    leaveEscape();
    if (root.hasPointerCapture(pointerId)) root.releasePointerCapture(pointerId);
    swallowClick();
    movement.onEnd(isDone);
  };
  const endEarly = () => end(false);

  const start = () => {
    leaveEscape = endWithEscape('drag', endEarly);
    // The root takes the pointer, since an element would lose it with every move inside the page.
    root.setPointerCapture(pointerId);
    movement.onStart?.();
  };

  const onMove = (event: PointerEvent) => {
    const { clientX: x, clientY: y } = event;
    const step = { x, y, dx: x - press.clientX, dy: y - press.clientY };
    if (!leaveEscape) {
      if (Math.hypot(step.dx, step.dy) < slopOf(press)) return;
      if (!isWelcome(step)) return endEarly();
      start();
    }
    if (!over.signal.aborted) movement.onStep(step);
  };

  followPress(press, {
    source: movement.source,
    isAlone: true,
    onMove,
    onEnd: (release) => end(release !== undefined),
    signal: over.signal,
  });
  const options = { capture: true, signal: over.signal };
  // Else the browser would choose text on the way, or drag a picture or a link by itself.
  addEventListener('selectstart', (event) => event.preventDefault(), options);
  addEventListener('dragstart', (event) => event.preventDefault(), options);
  // A hold that somebody has answered, as with a menu, was all of the press.
  const onHold = (event: PointerEvent) => event.defaultPrevented && endEarly();
  addEventListener('hold', onHold, { signal: over.signal });
  signal?.addEventListener('abort', endEarly, { signal: over.signal });
}
