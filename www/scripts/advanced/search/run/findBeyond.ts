import { clamp, maxBy, minBy } from 'es-toolkit';
import type { Searched } from '../../core/records';
import type { Range } from './ranges';
import { directionOf, NORMAL_SPEED, type Wish } from './wishes';

const SECOND = 1000;
/** Milliseconds that are opened at once for a step back, or to play back at normal speed. */
const WAY_BACK = 120_000;
/** So many times that are opened at most for somebody who goes faster. */
const MOST_WAYS = 5;

/**
 * Finds what is to be opened for somebody who goes on beyond a time. Back from there, it is short, since
 * its last frame comes from the recorder last. Gives nothing where nothing was recorded in that direction.
 */
export function findBeyond({ metadata, start, end }: Searched, edge: Date, wish: Wish): Range | undefined {
  const isBack = directionOf(wish) < 0;
  const [from, to] = isBack ? [start, edge] : [edge, end];
  if (from >= to) return undefined;
  const recorded = [...metadata.cameras, ...metadata.audioInputs]
    .flatMap((input) => input.metadata)
    .flatMap((item) => (item.start && item.end ? [{ start: +item.start, end: +item.end }] : []))
    .filter((item) => item.start < +to && item.end > +from);
  if (!isBack) {
    const first = minBy(recorded, (item) => item.start);
    return first && { start: new Date(Math.max(first.start, +from)), end: to };
  }
  const last = maxBy(recorded, (item) => item.end);
  if (!last) return undefined;
  // The web service is asked in whole seconds.
  const latest = Math.min(Math.ceil(last.end / SECOND) * SECOND, +to);
  const length = WAY_BACK * clamp(Math.abs(wish.speed) / NORMAL_SPEED, 1, MOST_WAYS);
  return { start: new Date(Math.max(latest - length, +from)), end: new Date(latest) };
}
