import { defaultSearchTime } from '../core/limits';

/** The span of a search where nobody has chosen one. */
export function lastHours(): { start: Date; end: Date } {
  const end = new Date();
  return { start: new Date(end.getTime() - defaultSearchTime), end };
}
