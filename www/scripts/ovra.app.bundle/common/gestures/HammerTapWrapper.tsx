import type { ReactNode } from 'react';
import { GestureConstants } from '../../libs/GestureConstants';
import { GestureEvent, type GestureHandlers } from './GestureEvent';
import styles from './HammerTapWrapper.module.css';
import { findControl } from './watchGestures';

type HammerTapWrapperProps = GestureHandlers & {
  children: ReactNode;
  /** Least speed of a swipe, in pixels per millisecond. */
  swipeVelocity?: number;
  /** Cancels what the browser does by itself after a gesture that is handled here. */
  preventDefault?: boolean;
  /** Keeps a gesture that is handled here from the wrappers around this one. */
  stopPropagation?: boolean;
};

/** Reports taps, holds and swipes on the first element of its content. A key that clicks there taps as well. */
export function HammerTapWrapper({
  children,
  swipeVelocity = GestureConstants.swipeVelocity,
  preventDefault = true,
  stopPropagation = true,
  ...handlers
}: HammerTapWrapperProps) {
  const onGesture = (event: GestureEvent, wrapper: Element) => {
    const handler = handlers[event.kind];
    const isSwipe = event.speed < Number.POSITIVE_INFINITY;
    if (!handler || (!isSwipe && isForControl(event, wrapper))) return;
    event.isWanted = true;
    if (event.speed < swipeVelocity || !isOnContent(event, wrapper)) return;
    if (preventDefault) event.preventDefault();
    if (stopPropagation) event.stopPropagation();
    handler(event);
  };
  const listen = (wrapper: HTMLSpanElement) => {
    const listener = (event: Event) => event instanceof GestureEvent && onGesture(event, wrapper);
    wrapper.addEventListener('gesture', listener);
    return () => wrapper.removeEventListener('gesture', listener);
  };

  const { onTap, onTapHold, onSwipeLeft, onSwipeRight } = handlers;
  const isSwiped = Boolean(onSwipeLeft ?? onSwipeRight);
  return (
    <span
      ref={onTap || onTapHold || isSwiped ? listen : undefined}
      className={styles.wrapper}
      data-held={Boolean(onTapHold) || undefined}
      data-swiped={isSwiped || undefined}
    >
      {children}
    </span>
  );
}

/** The first element in a wrapper, or in the wrappers directly inside; the wrapper itself when it holds a text. */
function contentOf(wrapper: Element): Element {
  const first = wrapper.firstElementChild;
  return first?.matches(`.${styles.wrapper}`) ? contentOf(first) : (first ?? wrapper);
}

/** What can be operated by itself keeps its taps and holds, whatever it lies in. */
function isForControl({ target }: GestureEvent, wrapper: Element): boolean {
  const control = findControl(target);
  return control !== contentOf(wrapper) && wrapper.contains(control);
}

function isOnContent({ target }: GestureEvent, wrapper: Element): boolean {
  const content = contentOf(wrapper);
  // Content that has been drawn anew under the finger leaves the gesture to what lies around it.
  return content.contains(target) || target.contains(content);
}
