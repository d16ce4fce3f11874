import { numericDate } from '@brinmoor/localization/numericDate';
import { deviceClock } from '@brinmoor/recordings';
import type { Layout } from '../../api-v2/video/Layout';
import { _ } from './texts';

/** Dates and times as the client shows them: by the browser's clock, where no other is given. */

const twoDigits = (value: number): string => `${value}`.padStart(2, '0');

/** The hour as a 12-hour clock shows it: midnight and noon are 12. */
const hourOf = (hours: number): number => hours % 12 || 12;
const meridiemOf = (hours: number): string => (hours < 12 ? 'AM' : 'PM');

/** Such as 03/07/2024. The language and the region may change the order of the fields. */
export function dateString(instant: Date, clock = deviceClock): string {
  const [year, month, day] = clock.fieldsOf(instant).date.split('-');
  return numericDate(_('{0}/{1}/{2}'), [month, day, year]);
}

/** Such as 09:05:07 PM. */
export function timeString(instant: Date, clock = deviceClock): string {
  const { time } = clock.fieldsOf(instant);
  const hours = Number(time.slice(0, 2));
  return `${twoDigits(hourOf(hours))}${time.slice(2, 8)} ${meridiemOf(hours)}`;
}

/** A mark of the timeline: 3:05, or 3PM Mon 12 where a day begins, whose name and date are given. */
export function timeValuesToTimeString(
  hours: number,
  minutes: number,
  day?: string,
  date?: string | number,
): string {
  const beginning = day ? `${hourOf(hours)}${meridiemOf(hours)} ${day}` : `${hourOf(hours)}`;
  return date ? `${beginning} ${date}` : `${beginning}:${twoDigits(minutes)}`;
}

/**
 * How far the browser is from UTC now, in hours, east of it positive. Only scripts of host pages ask for it. That also hides the
 * choice of a time zone, for as long as the search itself hasn't decided whether there is one.
 */
export function userTimeZoneOffset(): number {
  for (const { style } of document.querySelectorAll<HTMLElement>('.timezoneContainer')) {
    style.visibility ||= 'hidden';
  }
  return deviceClock.offsetAt(new Date());
}

/**
 * The seconds between two thumbnails when a search spreads them over all panels of a layout. Whole ones, and rather a little
 * less, since a panel without a picture would look like a gap in the recording.
 */
export const getInterval = (start: Date, end: Date, { length }: Pick<Layout, 'length'>): number =>
  Math.max(1, Math.floor((end.getTime() - start.getTime()) / 1000 / length));
