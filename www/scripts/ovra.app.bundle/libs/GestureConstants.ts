export const GestureConstants = {
  /** Least speed at release, in pixels per millisecond, that makes a drag a swipe. */
  swipeVelocity: 0.3,
} as const;
