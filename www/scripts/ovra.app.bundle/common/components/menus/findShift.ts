/** Pixels by which a menu that has left the page lies inside its edge once it is moved back. */
export const OFFSET_ADJUSTMENT = 8;

/**
 * How far a menu must move to lie inside the page, in pixels along one axis; 0 where it fits. Its beginning stays in
 * reach where there is no room for all of it.
 * @param start of the menu
 * @param end of the menu
 * @param from where the page begins
 * @param to where the page ends
 */
export function findShift(start: number, end: number, from: number, to: number): number {
  const overflow = Math.round(end - to); // the browser counts in fractions, and a menu must come to rest
  const shift = overflow > 0 ? -(overflow + OFFSET_ADJUSTMENT) : 0;
  return Math.max(shift, Math.round(from - start));
}
