import type { SearchSourceRange, Source } from '../Source';
import { PATIENCE, UNKNOWN_FRAME_RATE } from '../tuning';

/** Milliseconds from one frame of a candidate to the next. */
export const frameIntervalOf = ({ fps }: Source): number =>
  1000 / (fps > 0 && fps !== 1 ? fps : UNKNOWN_FRAME_RATE);

/** A time to wait for a candidate, made longer for one whose frames are far apart. */
export const patienceWith = (source: Source, patience: number): number =>
  Math.max(patience, PATIENCE.frames * frameIntervalOf(source));

/** The span that holds a time, its end included. Where two meet, the one that begins there. */
export function rangeAt({ ranges = [] }: Source, time: number): SearchSourceRange | undefined {
  return (
    ranges.find(({ start, end }) => start.getTime() <= time && time < end.getTime()) ??
    ranges.find(({ end }) => end.getTime() === time)
  );
}

/** Whether it is worth asking for a time. A candidate that names no spans may have video anywhere. */
export const mayHaveVideoAt = (source: Source, time: number): boolean =>
  !source.ranges || rangeAt(source, time) !== undefined;

/** Frames fall between milliseconds: rounding down would name the frame before. Errors of rounding don't count. */
export const toWholeTime = (time: number): number => Math.ceil(time - 0.01);
