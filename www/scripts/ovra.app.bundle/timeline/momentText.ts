import { calendarLocale } from '../common/components/dateTimePicker/calendarLocale';
import { twoDigits } from '../libs/clock';
import { memoiseLast } from '../libs/memoiseLast';
import { toTextOffset } from '../libs/search/SearchUtils';
import { formatString, onWallClock, timeText } from '../libs/UiUtils';

const getMonthNames = memoiseLast(
  (locale: string) => new Intl.DateTimeFormat(locale, { month: 'short', timeZone: 'UTC' }),
);

/**
 * A moment of a recording, such as "Dec 04,2025 3:04:05 PM". In the time of its recorder, " (-5 GMT)" follows.
 *
 * @param gmtOffset of the recorder, in hours; without one the device's own clock counts
 */
export function momentText(time: Date, gmtOffset?: number): string {
  const offset = toTextOffset(gmtOffset);
  const clock = onWallClock(time, offset);
  const month = getMonthNames(calendarLocale(KZ.getLocale()?.tag())).format(clock);
  const date = formatString(KZ._('{0} {1},{2}'), [
    month,
    twoDigits(clock.getUTCDate()),
    clock.getUTCFullYear(),
  ]);
  const zone = gmtOffset === undefined ? '' : ` ${formatString(KZ._('({0} GMT)'), [gmtOffset])}`;
  return `${date} ${timeText(time, true, offset).replace(/^0/, '')}${zone}`;
}
