/** A tap, a hold or a swipe, as its handlers get it. */
export type GestureEvent = {
  /** The innermost element under the finger. */
  readonly target: Element;
  /** In pixels of the window. */
  readonly center: { readonly x: number; readonly y: number };
  /** The event that completed the gesture: of a pointer, or the click that a key or a screen reader makes. */
  readonly srcEvent: Event;
  /** Cancels what the browser does by itself after that event. */
  preventDefault(): void;
  /** Keeps the gesture from the wrappers around this one. */
  stopPropagation(): void;
};

export type GestureHandler = (event: GestureEvent) => void;

export type GestureHandlers = {
  onTap?: GestureHandler;
  /** Called while the finger still rests. No tap follows. */
  onTapHold?: GestureHandler;
  onSwipeLeft?: GestureHandler;
  onSwipeRight?: GestureHandler;
};
