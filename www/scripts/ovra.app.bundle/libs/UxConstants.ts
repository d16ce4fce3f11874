/** The timings and gesture limits that people feel. Times are milliseconds, distances pixels. */
export const UxConstants = {
  /** Between two calls of periodic work. */
  interval: {
    /** While someone waits for the outcome. */
    fast: 1000,
    medium: 5000,
    /** For what changes a few times a day. */
    slow: 30_000,
    /** Well below the five minutes after which a recorder ends a session that nobody uses. */
    keepAlive: 60_000,
  },
  /** How long something stays, or waits, before it goes by itself. */
  timeout: {
    /** Resting on a hover target, before it reacts. */
    fast: 500,
    /** A short message. */
    medium: 4000,
    /** A message of two lines, or a label that only orients. */
    slow: 7000,
    /** A bar that a tap has brought back and that is about to be used. */
    slowest: 10_000,
  },
  /** Equal to `--time-quick` and so on of the style sheets, which draw what these time. */
  animation: { quick: 100, medium: 200, slow: 300 },
  gesture: {
    tapMaximumDuration: 500,
    /** The same as the longest tap: every touch that does not move is one or the other. */
    pressMinimumDuration: 500,
    /** Farther than a card moves by accident while scrolling. */
    swipeDismissLength: 100,
    /** Farther than a resting finger or mouse trembles. */
    dragStartDistance: 8,
  },
} as const;

/** How long the user is warned before live video stops for inactivity: time enough to walk back to the device. */
export const IDLE_COUNTDOWN_DURATION = 30_000;
