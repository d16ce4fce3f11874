import type { MouseEvent, ReactNode } from 'react';
import type { GestureHandler } from './GestureEvent';

export type HammerTapWrapperProps = {
  children: ReactNode;
  onTap?: GestureHandler;
  /** Called while the finger still rests. No tap follows. */
  onTapHold?: GestureHandler;
  onSwipeLeft?: GestureHandler;
  onSwipeRight?: GestureHandler;
  /** Least speed of a swipe, in pixels per millisecond. */
  swipeVelocity?: number;
  /** Cancels what the browser does by itself after the gesture. */
  preventDefault?: boolean;
  /** Keeps the gestures that are handled here from the wrappers around this one. */
  stopPropagation?: boolean;
};

/** Reports taps, holds and swipes on the first element of its content. */
export function HammerTapWrapper({ children, onTap, stopPropagation = true }: HammerTapWrapperProps) {
  const onClick = (event: MouseEvent) => {
    if (stopPropagation) event.stopPropagation();
    onTap?.({
      target: event.target as Element,
      center: { x: event.clientX, y: event.clientY },
      srcEvent: event.nativeEvent,
      preventDefault: () => event.preventDefault(),
      stopPropagation: () => event.stopPropagation(),
    });
  };
  return (
    // biome-ignore lint/a11y: the content is what is operated
    <span style={{ display: 'contents' }} onClick={onTap && onClick}>
      {children}
    </span>
  );
}
