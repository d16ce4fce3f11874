/** No import of Node.js here: the benchmark's page reads it too. Times are milliseconds since 1970. */

/** Where a camera's picture is on the screen, in pixels. */
export type Place = { left: number; top: number; width: number; height: number };

/** The number that a frame carries, and when the web service has sent it. */
export type SentFrame = { number: number; time: number };

/** A number, and when it has come onto the screen. */
export type Sighting = { number: number; seenAt: number };
