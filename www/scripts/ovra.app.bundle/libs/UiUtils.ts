import { formatString } from '@brinmoor/localization/formatString';
import { clockHour, clockPeriod, twoDigits } from './clock';

export { formatString };

/** A number of seconds in words, such as "1 hour 5 minutes"; empty for none. */
export function durationText(duration: number): string {
  const { hours, minutes, seconds } = splitDuration(duration);
  const days = Math.floor(hours / 24);
  return joinParts([
    [days, days === 1 ? KZ._('{0} day') : KZ._('{0} days')],
    [hours % 24, hours % 24 === 1 ? KZ._('{0} hour') : KZ._('{0} hours')],
    [minutes, minutes === 1 ? KZ._('{0} minute') : KZ._('{0} minutes')],
    [seconds, seconds === 1 ? KZ._('{0} second') : KZ._('{0} seconds')],
  ]);
}

/** A number of seconds, such as "25h 1m" or "2.5s"; empty for none. Whole milliseconds count. */
export function durationAbbreviatedText(duration: number): string {
  const milliseconds = Math.round(duration * 1000);
  const { hours, minutes } = splitDuration(milliseconds / 1000);
  return joinParts([
    [hours, KZ._('{0}h')],
    [minutes, KZ._('{0}m')],
    [(milliseconds % 60_000) / 1000, KZ._('{0}s')],
  ]);
}

function splitDuration(duration: number) {
  const whole = Math.floor(duration);
  return { hours: Math.floor(whole / 3600), minutes: Math.floor(whole / 60) % 60, seconds: whole % 60 };
}

const joinParts = (parts: readonly (readonly [number: number, text: string])[]): string =>
  parts
    .filter(([number]) => number > 0)
    .map(([number, text]) => formatString(text, [number]))
    .join(' ');

/**
 * The instant whose UTC fields read as a wall clock does that is `offset` minutes east of UTC: the device's own,
 * or a recorder's when its offset is given.
 */
export const onWallClock = (utcDate: Date, offset = -utcDate.getTimezoneOffset()): Date =>
  new Date(utcDate.getTime() + offset * 60_000);

export function dateText(utcDate: Date, offset?: number): string {
  const date = onWallClock(utcDate, offset);
  const month = twoDigits(date.getUTCMonth() + 1);
  return formatString(KZ._('{0}/{1}/{2}'), [month, twoDigits(date.getUTCDate()), date.getUTCFullYear()]);
}

export function timeText(utcDate: Date, displaySeconds = true, offset?: number): string {
  const date = onWallClock(utcDate, offset);
  const fields = [clockHour(date.getUTCHours()), twoDigits(date.getUTCMinutes())];
  if (displaySeconds) fields.push(twoDigits(date.getUTCSeconds()));
  return `${fields.join(':')} ${KZ._(clockPeriod(date.getUTCHours()))}`;
}

export const dateTimeText = (utcDate: Date, displaySeconds = true, offset?: number): string =>
  `${dateText(utcDate, offset)} ${timeText(utcDate, displaySeconds, offset)}`;

/**
 * The time of day on the device's clock, and an offset in hours beside it. The offset shifts nothing: give the
 * device's own. No page shows it so far.
 */
export function timeTextWithGMT(utcDate: Date, gmtOffset: number): string {
  const [hours, minutes] = gmtOffsetFields(gmtOffset);
  const zone =
    minutes === '00'
      ? formatString(KZ._('(GMT:{0}:00)'), [hours])
      : formatString(KZ._('(GMT:{0}:{1})'), [hours, minutes]);
  return `${timeText(utcDate)} ${zone}`;
}

/** An offset in hours east of UTC as texts name it: the hours with their sign, and two digits for the minutes. */
export function gmtOffsetFields(gmtOffset: number): [hours: string, minutes: string] {
  const offset = Math.round(Math.abs(gmtOffset) * 60);
  return [`${gmtOffset < 0 ? '-' : '+'}${Math.floor(offset / 60)}`, twoDigits(offset % 60)];
}

// The three fields of a date and time picker.
export const dateHoursText = (utcDate: Date, offset?: number): string =>
  clockHour(onWallClock(utcDate, offset).getUTCHours());
export const dateMinutesText = (utcDate: Date, offset?: number): string =>
  twoDigits(onWallClock(utcDate, offset).getUTCMinutes());
/** Not translated: the picker's field holds one of the two. */
export const datePeriodText = (utcDate: Date, offset?: number): 'AM' | 'PM' =>
  clockPeriod(onWallClock(utcDate, offset).getUTCHours());

/** A text as it may stand in an edit form for a password that is known: it doesn't even show how long that is. */
export const stringToSpaces = (text: string): string => (text ? ' '.repeat(8) : '');
