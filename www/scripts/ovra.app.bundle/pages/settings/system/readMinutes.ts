import { formatString } from '../../../libs/UiUtils';

/** How long live video can be left alone. */
export const MINUTES = { min: 0, max: 100 } as const;

/** What a field for minutes holds. */
export type EnteredMinutes =
  | { state: 'valid'; minutes: number }
  | { state: 'empty' }
  /** The problem is translated. */
  | { state: 'invalid'; problem: string };

/** Reads whole minutes; parts of one don't count. */
export function readMinutes(text: string): EnteredMinutes {
  if (text === '') return { state: 'empty' };
  const { min, max } = MINUTES;
  const number = Number(text);
  if (Number.isNaN(number)) return { state: 'invalid', problem: KZ._('* Please enter a valid number.') };
  if (number < min || number > max) {
    const problem = formatString(KZ._('* Enter a number between {0} and {1}.'), [min, max]);
    return { state: 'invalid', problem };
  }
  return { state: 'valid', minutes: Math.trunc(number) };
}
