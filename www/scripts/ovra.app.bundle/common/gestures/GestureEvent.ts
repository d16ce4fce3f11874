/** A tap, a hold or a swipe, as its handlers get it. */
export type GestureEvent = {
  /** The innermost element under the finger. */
  readonly target: Element;
  /** In pixels of the window. */
  readonly center: { readonly x: number; readonly y: number };
  /** The event that completed the gesture. */
  readonly srcEvent: Event;
  /** Cancels what the browser does by itself after that event. */
  preventDefault(): void;
  /** Keeps the gesture from the wrappers around this one. */
  stopPropagation(): void;
};

export type GestureHandler = (event: GestureEvent) => void;
