import { formatString } from '@brinmoor/localization/formatString';
import { numberText as numberTextIn } from '@brinmoor/localization/numberText';
import { Clock, deviceClock } from '@brinmoor/recordings';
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

/** A number in the user's language, where a comma may stand before decimals. */
export const numberText = (number: number): string => numberTextIn(number, KZ.getLocale()?.tag());

const joinParts = (parts: readonly (readonly [number: number, text: string])[]): string =>
  parts
    .filter(([number]) => number > 0)
    .map(([number, text]) => formatString(text, [numberText(number)]))
    .join(' ');

/** The instant whose UTC fields read as a clock does. */
export const onWallClock = (instant: Date, clock: Clock = deviceClock): Date =>
  new Date(instant.getTime() + clock.offsetAt(instant) * 3_600_000);

export function dateText(instant: Date, clock?: Clock): string {
  const date = onWallClock(instant, clock);
  const month = twoDigits(date.getUTCMonth() + 1);
  return formatString(KZ._('{0}/{1}/{2}'), [month, twoDigits(date.getUTCDate()), date.getUTCFullYear()]);
}

export function timeText(instant: Date, displaySeconds = true, clock?: Clock): string {
  const date = onWallClock(instant, clock);
  const fields = [clockHour(date.getUTCHours()), twoDigits(date.getUTCMinutes())];
  if (displaySeconds) fields.push(twoDigits(date.getUTCSeconds()));
  return `${fields.join(':')} ${KZ._(clockPeriod(date.getUTCHours()))}`;
}

export const dateTimeText = (instant: Date, displaySeconds = true, clock?: Clock): string =>
  `${dateText(instant, clock)} ${timeText(instant, displaySeconds, clock)}`;

/** For what is read away from its search: names the zone, unless the clock is that of this device. */
export function dateTimeZoneText(instant: Date, clock: Clock): string {
  const text = dateTimeText(instant, true, clock);
  return clock.isOfRecorder ? `${text} (${clock.zoneText(instant)})` : text;
}

/** The time of day on the device's clock, and an offset in hours beside it, which shifts nothing. No page shows it so far. */
export function timeTextWithGMT(instant: Date, gmtOffset: number): string {
  const [hours = '', minutes] = new Clock(gmtOffset).zoneText(instant).replace('GMT', '').split(':');
  const zone =
    minutes === '00'
      ? formatString(KZ._('(GMT:{0}:00)'), [hours])
      : formatString(KZ._('(GMT:{0}:{1})'), [hours, minutes]);
  return `${timeText(instant)} ${zone}`;
}

// The three fields of a date and time picker.
export const dateHoursText = (instant: Date, clock?: Clock): string =>
  clockHour(onWallClock(instant, clock).getUTCHours());
export const dateMinutesText = (instant: Date, clock?: Clock): string =>
  twoDigits(onWallClock(instant, clock).getUTCMinutes());
/** Not translated: the picker's field holds one of the two. */
export const datePeriodText = (instant: Date, clock?: Clock): 'AM' | 'PM' =>
  clockPeriod(onWallClock(instant, clock).getUTCHours());

/** A text as it may stand in an edit form for a password that is known: it doesn't even show how long that is. */
export const stringToSpaces = (text: string): string => (text ? ' '.repeat(8) : '');
