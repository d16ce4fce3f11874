/** A moment of one of the last days, in this machine's own time: `daysAgo(2, '14:05:30')`. */
export function daysAgo(days: number, clock: string): Date {
  const [hours = 0, minutes = 0, seconds = 0] = clock.split(':').map(Number);
  const date = new Date();
  date.setDate(date.getDate() - days);
  date.setHours(hours, minutes, seconds, 0);
  return date;
}

/** Without seconds, since replies tell no milliseconds. */
export const hoursAgo = (hours: number): Date =>
  new Date(new Date(Date.now() - hours * 3_600_000).setSeconds(0, 0));
