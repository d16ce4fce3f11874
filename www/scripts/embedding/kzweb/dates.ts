const twoDigits = (value: number) => `${value}`.padStart(2, '0');

/** A date as the web service reads it: in UTC, and without fractions of a second. */
export function Date2IETF(date: unknown): string {
  if (!(date instanceof Date)) return 'invalid Date Object';
  const day = [date.getUTCFullYear(), twoDigits(date.getUTCMonth() + 1), twoDigits(date.getUTCDate())];
  const time = [date.getUTCHours(), date.getUTCMinutes(), date.getUTCSeconds()].map(twoDigits);
  return `${day.join('-')}T${time.join(':')}Z`;
}

/** The date that such a text names, or -1. It is read as UTC, whatever follows the seconds. */
export function IETF2Date(text: string): Date | -1 {
  const [day = '', time = '', ...rest] = String(text).split('T');
  const dayParts = day.split('-');
  const timeParts = time.split(':');
  if (rest.length > 0 || dayParts.length !== 3 || timeParts.length < 3) return -1;
  const [year = 0, month = 0, date = 0] = dayParts.map(Number);
  const [hours = 0, minutes = 0, seconds = 0] = timeParts.map((part) => Number(part.slice(0, 2)));
  const instant = new Date(Date.UTC(year, month - 1, date, hours, minutes, seconds));
  return Number.isNaN(instant.getTime()) ? -1 : instant;
}
