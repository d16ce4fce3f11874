import type { Clock } from './Clock';

const HOUR = 3_600_000;

/** In the hour that comes twice as a clock goes back, the second instant at which it shows the same; else the instant itself. */
export function lastLike(instant: Date, clock: Clock): Date {
  const soon = new Date(instant.getTime() + 2 * HOUR);
  const setBack = clock.offsetAt(instant) - clock.offsetAt(soon);
  const second = new Date(instant.getTime() + setBack * HOUR);
  return clock.offsetAt(second) < clock.offsetAt(instant) ? second : instant;
}

/** Whether a clock shows the same at two instants, of which this is one. */
export function isTwofold(instant: Date, clock: Clock): boolean {
  const first = clock.read(clock.fieldsOf(instant)) ?? instant;
  return lastLike(first, clock) !== first;
}
