import { dateTimeText, formatString } from '../../../libs/UiUtils';

/** The earliest and the latest date and time that can be picked. */
export type Limits = { minDateTime?: Date; maxDateTime?: Date };

/** Whether no moment of a day can be picked. Where the owner sets no latest, it is now. */
export function isDayDisabled(day: Date, { minDateTime, maxDateTime = new Date() }: Limits): boolean {
  const start = new Date(day).setHours(0, 0, 0, 0);
  const end = new Date(day).setHours(24, 0, 0, 0);
  return start > maxDateTime.getTime() || (minDateTime !== undefined && end <= minDateTime.getTime());
}

/** Says which limit a date and time lies beyond. Seconds don't count, since nobody can pick them. */
export function limitText(datetime: Date, { minDateTime, maxDateTime }: Limits): string | undefined {
  if (minDateTime && toMinute(datetime) < toMinute(minDateTime)) {
    return formatString(KZ._('Earliest: {0}'), [dateTimeText(minDateTime, false)]);
  }
  if (maxDateTime && toMinute(datetime) > toMinute(maxDateTime)) {
    return formatString(KZ._('Latest: {0}'), [dateTimeText(maxDateTime, false)]);
  }
  return undefined;
}

const toMinute = (date: Date): number => Math.floor(date.getTime() / 60_000);
