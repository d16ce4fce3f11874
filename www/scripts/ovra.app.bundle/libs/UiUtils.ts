import { formatString } from '@brinmoor/localization/formatString';
import { numericDate } from '@brinmoor/localization/numericDate';
import { Clock, deviceClock } from '@brinmoor/recordings';
import { clockHour, clockPeriod, twoDigits } from './clock';

export { formatString };

/** The instant whose UTC fields read as a clock does. */
export const onWallClock = (instant: Date, clock: Clock = deviceClock): Date =>
  new Date(instant.getTime() + clock.offsetAt(instant) * 3_600_000);

export function dateText(instant: Date, clock?: Clock): string {
  const date = onWallClock(instant, clock);
  const month = twoDigits(date.getUTCMonth() + 1);
  return numericDate(KZ._('{0}/{1}/{2}'), [month, twoDigits(date.getUTCDate()), date.getUTCFullYear()]);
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
