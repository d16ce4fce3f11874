const [MINUTE, HOUR] = [60_000, 3_600_000];

/** How far apart the main lines of the scale stand, in milliseconds: from the widest view to the closest. */
export const ZOOM_FACTOR: readonly number[] = [
  ...[12, 6, 4, 3, 2, 1].map((hours) => hours * HOUR),
  ...[30, 15, 10, 5, 2, 1].map((minutes) => minutes * MINUTE),
];

/** The strip is so many main lines wide. */
export const SHOWN_INTERVALS = 6;

/** Shows an hour. */
export const FIRST_ZOOM = 8;

/** So many tenths in one direction make a step of the zoom. */
const ZOOM_SMOOTH_FACTOR = 5;

/** By how much the fingers' distance grows in one of them. */
const TENTH = 1.1;

/** How far a pinch has been counted: until which distance of the fingers, and the tenths that have made no step yet. */
export type Pinch = { distance: number; tenths: number };

/** Counts by distance, since devices differ in how often they report. `steps` are positive for a closer view. */
export function followPinch(
  { distance, tenths }: Pinch,
  newDistance: number,
): { pinch: Pinch; steps: number } {
  const added = Math.trunc(Math.log(newDistance / distance) / Math.log(TENTH));
  const sum = tenths * added < 0 ? added : tenths + added; // whoever changes direction begins anew
  const pinch = { distance: distance * TENTH ** added, tenths: sum % ZOOM_SMOOTH_FACTOR };
  return { pinch, steps: Math.trunc(sum / ZOOM_SMOOTH_FACTOR) };
}
