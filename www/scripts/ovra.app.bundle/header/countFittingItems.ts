import { sum } from 'es-toolkit';

/**
 * How many tool bar items fit, counted from the first. When not all do, the menu that holds the others needs room too.
 * All sizes are pixels.
 */
export function countFittingItems(widths: readonly number[], available: number, menuWidth: number): number {
  const ends = widths.map((_, index) => sum(widths.slice(0, index + 1)));
  const isFitting = (end: number) => end < available + 1; // browsers round
  return ends.every(isFitting) ? widths.length : ends.filter((end) => isFitting(end + menuWidth)).length;
}
