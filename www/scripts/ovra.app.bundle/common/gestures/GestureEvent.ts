export type GestureHandler = (event: GestureEvent) => void;

export type GestureHandlers = {
  onTap?: GestureHandler;
  /** Called while the finger still rests. No tap follows. */
  onTapHold?: GestureHandler;
  onSwipeLeft?: GestureHandler;
  onSwipeRight?: GestureHandler;
};

/**
 * A tap, a hold or a swipe. It travels through the page like any other event: from the innermost element under the
 * finger outwards, until somebody stops it.
 */
export class GestureEvent extends Event {
  /** The innermost element under the finger. */
  declare readonly target: Element;
  /** Whether somebody on the way looks for such gestures. */
  isWanted = false;

  /**
   * @param center in pixels of the window
   * @param srcEvent what completed the gesture: an event of a pointer, or the click that a key or a screen reader makes
   * @param speed of a swipe, in pixels per millisecond
   */
  constructor(
    readonly kind: keyof GestureHandlers,
    readonly center: { readonly x: number; readonly y: number },
    readonly srcEvent: Event,
    readonly speed = Number.POSITIVE_INFINITY,
  ) {
    super('gesture', { bubbles: true });
  }

  /** Cancels what the browser does by itself after `srcEvent`. Nothing follows when a pointer is lifted. */
  override preventDefault(): void {
    if (this.srcEvent.type !== 'pointerup') this.srcEvent.preventDefault();
  }
}
