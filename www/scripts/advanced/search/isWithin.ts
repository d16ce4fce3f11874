import type { Range } from './run/ranges';

/** Whether a range has a time, also as its start or its end. */
export const isWithin = (time: Date | null | undefined, { start, end }: Range): time is Date =>
  time instanceof Date && start <= time && time <= end;
