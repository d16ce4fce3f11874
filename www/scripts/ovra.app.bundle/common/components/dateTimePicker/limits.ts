import type { Clock, Moment } from '@brinmoor/recordings';
import { dateTimeText, formatString } from '../../../libs/UiUtils';

/** The earliest and the latest date and time that can be picked. */
export type Limits = { minDateTime?: Date; maxDateTime?: Date };

/**
 * Whether no moment of a day can be picked. Where the owner sets no latest, it is now.
 *
 * @param day such as 2026-03-07
 */
export function isDayDisabled(
  day: string,
  { minDateTime, maxDateTime = new Date() }: Limits,
  clock: Clock,
): boolean {
  const nameDay = (date: Date) => clock.fieldsOf(date).date;
  return day > nameDay(maxDateTime) || (minDateTime !== undefined && day < nameDay(minDateTime));
}

/** Says which limit a moment lies beyond. Seconds don't count, since nobody can pick them. */
export function limitText(
  { instant, clock }: Moment,
  { minDateTime, maxDateTime }: Limits,
): string | undefined {
  if (minDateTime && toMinute(instant) < toMinute(minDateTime)) {
    return formatString(KZ._('Earliest: {0}'), [dateTimeText(minDateTime, false, clock)]);
  }
  if (maxDateTime && toMinute(instant) > toMinute(maxDateTime)) {
    return formatString(KZ._('Latest: {0}'), [dateTimeText(maxDateTime, false, clock)]);
  }
  return undefined;
}

const toMinute = (date: Date): number => Math.floor(date.getTime() / 60_000);
