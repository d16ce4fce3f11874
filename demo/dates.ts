import { Refusal } from './Refusal';

/** A date as the web service writes it: in UTC, without milliseconds. */
export const toUtcText = (date: Date): string => date.toISOString().replace(/\.\d+Z$/, 'Z');

export function readUtcText(text: string | null): Date {
  const date = new Date(text ?? '');
  if (Number.isNaN(date.getTime())) throw new Refusal(`"${text ?? ''}" is no time.`);
  return date;
}
