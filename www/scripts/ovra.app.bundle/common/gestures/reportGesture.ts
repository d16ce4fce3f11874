import { GestureConstants } from '../../libs/GestureConstants';
import type { GestureHandlers } from './GestureEvent';

export type GestureOptions = GestureHandlers & {
  /** Least speed of a swipe, in pixels per millisecond. */
  swipeVelocity?: number;
  /** Cancels what the browser does by itself after the gesture. */
  preventDefault?: boolean;
  /** Keeps the gestures that are handled here from the wrappers around this one. */
  stopPropagation?: boolean;
};

/**
 * What can be operated by itself keeps its taps and holds, whatever it lies in. A button without a use does not, unless
 * what is around it opens a menu below it.
 */
const CONTROLS =
  'a[href], button:not([data-idle]), button[aria-haspopup]:not([aria-disabled="true"]), input, select, textarea';
export const isControl = (element: EventTarget): boolean =>
  element instanceof Element && element.matches(CONTROLS);

const wrappers = new WeakMap<EventTarget, GestureOptions>();

/** Reports the gestures that are made on the first element in the wrapper, until the returned function is called. */
export function handleGestures(wrapper: Element, options: GestureOptions): () => void {
  wrappers.set(wrapper, options);
  return () => void wrappers.delete(wrapper);
}

/** The first element in a wrapper, or in the wrappers that lie directly in it; the wrapper itself when it holds a text. */
function contentOf(wrapper: Element): Element {
  const first = wrapper.firstElementChild;
  return first && wrappers.has(first) ? contentOf(first) : (first ?? wrapper);
}

/** Whether a hold on one of these elements has a meaning. */
export const canBeHeld = (path: readonly EventTarget[]): boolean =>
  path.some((element) => wrappers.get(element)?.onTapHold);

type Gesture = {
  kind: keyof GestureHandlers;
  /** What lay under the finger when it was put down, the innermost element first. */
  path: readonly EventTarget[];
  srcEvent: MouseEvent;
  center?: { x: number; y: number };
  /** Of a swipe, in pixels per millisecond. */
  speed?: number;
};

/**
 * Hands a gesture from the innermost wrapper outwards, until one keeps it to itself. What lies around what is decided
 * by the page's tree, not by React's: a tap in a dialog does not reach the row that has opened the dialog.
 * @returns whether a wrapper was there for it
 */
export function reportGesture({
  kind,
  path,
  srcEvent,
  center,
  speed = Number.POSITIVE_INFINITY,
}: Gesture): boolean {
  const [target] = path;
  if (!(target instanceof Element)) return false;
  const control = kind === 'onTap' || kind === 'onTapHold' ? path.findIndex(isControl) : -1;
  let isStopped = false;
  let isWanted = false;
  const event = {
    target,
    center: center ?? { x: srcEvent.clientX, y: srcEvent.clientY },
    srcEvent,
    preventDefault: () => srcEvent.preventDefault(),
    stopPropagation: () => {
      isStopped = true;
    },
  };

  for (const element of path) {
    const options = wrappers.get(element);
    const handler = options?.[kind];
    if (!handler || !(element instanceof Element)) continue;
    if (speed < (options.swipeVelocity ?? GestureConstants.swipeVelocity)) continue;
    const content = path.indexOf(contentOf(element));
    if (control !== -1 && control < content) break;
    isWanted = true;
    if (content === -1) continue;
    if (options.preventDefault !== false) event.preventDefault();
    if (options.stopPropagation !== false) event.stopPropagation();
    handler(event);
    if (isStopped) break;
  }
  return isWanted;
}
