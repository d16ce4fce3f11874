/** The UTC date text of the web service, such as 2024-03-05T07:08:09Z; empty for anything that is no valid date. */
export function Date2IETF(date: Date | null | undefined, useMs = false): string {
  if (!(date instanceof Date) || Number.isNaN(date.getTime())) return '';
  const day = [date.getUTCFullYear(), twoDigits(date.getUTCMonth() + 1), twoDigits(date.getUTCDate())].join(
    '-',
  );
  const time = [date.getUTCHours(), date.getUTCMinutes(), date.getUTCSeconds()].map(twoDigits).join(':');
  const ms = useMs ? date.getUTCMilliseconds() : 0;
  return `${day}T${time}${ms > 0 ? `.${String(ms).padStart(3, '0')}` : ''}Z`;
}

const twoDigits = (number: number) => String(number).padStart(2, '0');

/** Reads a UTC date text. A number beyond its range carries over; what gives no valid date gives null. */
export function IETF2Date(text: unknown): Date | null {
  if (typeof text !== 'string') return null;
  const parts = /^(\d+)-(\d+)-(\d+)T(\d+):(\d+):(\d+)(?:\.(\d+))?Z?$/.exec(text);
  if (!parts) return null;
  const [year = 0, month = 0, day = 0, hours = 0, minutes = 0, seconds = 0] = parts.slice(1, 7).map(Number);
  const ms = Number((parts[7] ?? '').padEnd(3, '0').slice(0, 3));
  const date = new Date(0);
  date.setUTCFullYear(year, month - 1, day); // `Date.UTC` would move the years below 100 into the last century
  date.setUTCHours(hours, minutes, seconds, ms);
  return Number.isNaN(date.getTime()) ? null : date;
}
