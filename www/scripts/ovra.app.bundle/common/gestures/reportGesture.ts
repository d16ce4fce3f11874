import { GestureConstants } from '../../libs/GestureConstants';
import type { GestureHandlers } from './GestureEvent';

export type GestureOptions = GestureHandlers & {
  /** Least speed of a swipe, in pixels per millisecond. */
  swipeVelocity?: number;
  /** Cancels what the browser does by itself after the gesture, unless it is false. */
  preventDefault?: boolean;
  /** Keeps the gestures that are handled here from the wrappers around this one, unless it is false. */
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

/** Whether a hold on one of these elements has a meaning. */
export const canBeHeld = (path: readonly EventTarget[]): boolean =>
  path.some((element) => wrappers.get(element)?.onTapHold);

/** The wrappers that a gesture passes on its way outwards. */
export type Route = readonly {
  wrapper: Element;
  /** False beside the first element of the content. */
  isOnContent: boolean;
  /** Whether the gesture is made on something in the content that keeps its taps and holds. */
  isOnControl: boolean;
}[];

/**
 * What lies around what is decided by the page's tree, not by React's: a tap in a dialog does not reach the row that has
 * opened the dialog.
 * @param path from the innermost element under the finger outwards
 */
export function findRoute(path: readonly EventTarget[]): Route {
  const control = path.findIndex(isControl);
  return path
    .filter((element): element is Element => wrappers.has(element))
    .map((wrapper) => {
      const content = path.indexOf(contentOf(wrapper));
      return {
        wrapper,
        isOnContent: content !== -1,
        isOnControl: control !== -1 && control < (content === -1 ? path.indexOf(wrapper) : content),
      };
    });
}

/** The first element in a wrapper, or in the wrappers directly inside; the wrapper itself when it holds a text. */
function contentOf(wrapper: Element): Element {
  const first = wrapper.firstElementChild;
  return first && wrappers.has(first) ? contentOf(first) : (first ?? wrapper);
}

type Gesture = {
  kind: keyof GestureHandlers;
  route: Route;
  target: Element;
  center: { x: number; y: number };
  srcEvent: Event;
  /** Of a swipe, in pixels per millisecond. */
  speed?: number;
};

/**
 * Hands a gesture from the innermost wrapper outwards, until one keeps it to itself.
 * @returns whether a wrapper was there for it
 */
export function reportGesture({
  kind,
  route,
  speed = Number.POSITIVE_INFINITY,
  ...gesture
}: Gesture): boolean {
  const isSwipe = kind === 'onSwipeLeft' || kind === 'onSwipeRight';
  let isStopped = false;
  const event = {
    ...gesture,
    preventDefault: () => gesture.srcEvent.preventDefault(),
    stopPropagation: () => {
      isStopped = true;
    },
  };

  let isWanted = false;
  for (const { wrapper, isOnContent, isOnControl } of route) {
    const options = wrappers.get(wrapper);
    const handler = options?.[kind];
    if (!handler || speed < (options.swipeVelocity ?? GestureConstants.swipeVelocity)) continue;
    if (isOnControl && !isSwipe) break;
    isWanted = true;
    if (!isOnContent) continue;
    if (options.preventDefault !== false) event.preventDefault();
    if (options.stopPropagation !== false) event.stopPropagation();
    handler(event);
    if (isStopped) break;
  }
  return isWanted;
}
