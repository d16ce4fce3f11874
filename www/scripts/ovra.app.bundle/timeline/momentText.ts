import { regionalTag } from '@brinmoor/localization/regionalTag';
import { type Clock, isTwofold } from '@brinmoor/recordings';
import { twoDigits } from '../libs/clock';
import { memoiseLast } from '../libs/memoiseLast';
import { formatString, onWallClock, timeText } from '../libs/UiUtils';

const getMonthNames = memoiseLast(
  (locale: string) => new Intl.DateTimeFormat(locale, { month: 'short', timeZone: 'UTC' }),
);

/**
 * A moment of a recording, such as "Dec 04,2025 3:04:05 PM". In the time of its recorder, and in an hour that comes twice,
 * " (-5 GMT)" follows.
 */
export function momentText(time: Date, clock: Clock): string {
  const shown = onWallClock(time, clock);
  const month = getMonthNames(regionalTag(KZ.getLocale()?.tag())).format(shown);
  const date = formatString(KZ._('{0} {1},{2}'), [
    month,
    twoDigits(shown.getUTCDate()),
    shown.getUTCFullYear(),
  ]);
  const hasZone = clock.isOfRecorder || isTwofold(time, clock);
  const zone = hasZone ? ` ${formatString(KZ._('({0} GMT)'), [clock.offsetAt(time)])}` : '';
  return `${date} ${timeText(time, true, clock).replace(/^0/, '')}${zone}`;
}
