/** What the texts for people and the names of files share. */

export const twoDigits = (number: number): string => String(number).padStart(2, '0');

/** An hour of the day on a 12-hour clock, which shows 12 in place of 0. */
export const clockHour = (hours: number): string => twoDigits(hours % 12 || 12);

/** In English; `KZ._` translates it. */
export const clockPeriod = (hours: number): 'AM' | 'PM' => (hours < 12 ? KZ.N_('AM') : KZ.N_('PM'));
