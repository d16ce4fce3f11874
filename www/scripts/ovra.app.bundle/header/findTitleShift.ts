type Span = { left: number; width: number };

/**
 * How far a title must move from the middle of its place to stand in the middle of the bar, in pixels to the right. It
 * never leaves its place, which lies between the items on both sides.
 */
export function findTitleShift(bar: Span, place: Span, titleWidth: number): number {
  const room = Math.max(0, (place.width - titleWidth) / 2);
  const wanted = bar.left + bar.width / 2 - (place.left + place.width / 2);
  return Math.min(room, Math.max(-room, wanted));
}
