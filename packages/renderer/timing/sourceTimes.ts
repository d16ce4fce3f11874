import type { SearchSourceRange, Source } from '../Source';
import { PATIENCE, UNKNOWN_FRAME_RATE } from '../tuning';

/** Milliseconds from one frame of a candidate to the next. */
export const frameIntervalOf = ({ fps }: Pick<Source, 'fps'>): number =>
  1000 / (fps > 0 && fps !== 1 ? fps : UNKNOWN_FRAME_RATE);

/** A time to wait for a candidate, made longer for one whose frames are far apart. */
export const patienceWith = (source: Source, patience: number): number =>
  Math.max(patience, PATIENCE.frames * frameIntervalOf(source));

/** The span that holds a time, its end included. Where two meet, the one that begins there. */
export function rangeAt({ ranges = [] }: Source, time: number): SearchSourceRange | undefined {
  const range = ranges[countBegun(ranges, time) - 1];
  return range && time <= range.end.getTime() ? range : undefined;
}

/** The span that begins next after a time. */
export const rangeAfter = ({ ranges = [] }: Source, time: number): SearchSourceRange | undefined =>
  ranges[countBegun(ranges, time)];

/** How many spans have begun by a time. There may be many thousands, and every frame asks. */
function countBegun(ranges: readonly SearchSourceRange[], time: number): number {
  let [low, high] = [0, ranges.length];
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (Number(ranges[middle]?.start) <= time) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** Whether it is worth asking for a time. A candidate that names no spans may have video anywhere. */
export const mayHaveVideoAt = (source: Source, time: number): boolean =>
  !source.ranges || rangeAt(source, time) !== undefined;

/** Frames fall between milliseconds: rounding down would name the frame before. Errors of rounding don't count. */
export const toWholeTime = (time: number): number => Math.ceil(time - 0.01);
