import { minimumSearchTimeMs } from '../../core/limits';

/** What is searched. */
export type Span = { readonly start: Date; readonly end: Date };

/** In milliseconds. */
export const lengthOf = ({ start, end }: Span): number => end.getTime() - start.getTime();

/** How far a time lies from the beginning of the scale, which is 0, to its end, which is 1. */
export function shareAt(span: Span, time: Date): number {
  const length = lengthOf(span);
  return length > 0 ? (time.getTime() - span.start.getTime()) / length : 0;
}

/** The time at a place of the scale. */
export const timeAt = (span: Span, share: number): Date =>
  new Date(span.start.getTime() + Math.round(share * lengthOf(span)));

/** The same for a press, which treats a short span as if it had the least length that can be searched. */
export function timeOfPress(span: Span, share: number): Date {
  const length = Math.max(lengthOf(span), minimumSearchTimeMs);
  return new Date(span.start.getTime() + Math.round(share * length));
}

/** How far a place of the window lies on an element that is as wide as the scale. */
export function shareOn(scale: Element, x: number): number {
  const { left, width } = scale.getBoundingClientRect();
  return width > 0 ? (x - left) / width : 0;
}

export const isOnScale = (share: number): boolean => share >= 0 && share <= 1;

/** The beginning of a second of what is searched, so that nothing lies before its start; or its end itself. */
export function toSecond({ start, end }: Span, time: Date): Date {
  if (time >= end) return end;
  const seconds = Math.floor((time.getTime() - start.getTime()) / 1000);
  return new Date(start.getTime() + Math.max(0, seconds) * 1000);
}
