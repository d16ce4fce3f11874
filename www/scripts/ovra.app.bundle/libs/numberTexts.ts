import { formatString } from '@brinmoor/localization/formatString';
import { numberText as numberTextIn } from '@brinmoor/localization/numberText';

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
