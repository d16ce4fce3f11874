import { defaultSearchTime } from '../core/limits';

/** The span of a search where nobody has chosen one. */
export function lastHours(end = new Date()): { start: Date; end: Date } {
  return { start: new Date(end.getTime() - defaultSearchTime), end };
}
