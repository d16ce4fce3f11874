/**
 * Cameras take their frames on one grid, which begins with 1970. Times are milliseconds since then. No import of
 * Node.js here: browser tests reckon with the same grid.
 */

/** The count of the newest frame at or before a time. */
export const frameAt = (time: number, frameRate: number): number => Math.floor((time * frameRate) / 1000);

/** The first whole millisecond that belongs to a frame: rounded down, it would belong to the frame before. */
export const timeOfFrame = (frame: number, frameRate: number): number =>
  Math.ceil((frame * 1000) / frameRate);
