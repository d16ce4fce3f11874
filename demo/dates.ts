import { clamp } from 'es-toolkit';
import type { Span } from './pictures/motion';
import { Refusal } from './Refusal';

/** A date as the web service writes it: in UTC, without milliseconds. */
export const toUtcText = (time: Date | number): string =>
  new Date(time).toISOString().replace(/\.\d+Z$/, 'Z');

export function readUtcText(text: string | null): Date {
  const date = new Date(text ?? '');
  if (Number.isNaN(date.getTime())) throw new Refusal(`"${text ?? ''}" is no time.`);
  return date;
}

/** What a request about recordings asks for, without what is still to come. */
export function readSpan(data: URLSearchParams): Span {
  const start = readUtcText(data.get('start')).getTime();
  const end = readUtcText(data.get('end')).getTime();
  if (end < start) throw new Refusal('The search ends before it starts.', 400);
  return { start, end: clamp(new Date().setMilliseconds(0), start, end) };
}
