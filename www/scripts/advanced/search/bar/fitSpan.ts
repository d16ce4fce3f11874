import { maximumSearchTimeMs, minimumSearchTimeMs } from '../../core/limits';

type Span = { readonly start: Date; readonly end: Date };

/** The span that is searched: one that is too long ends sooner, and one that is too short begins sooner. */
export function fitSpan({ start, end }: Span): Span {
  const length = end.getTime() - start.getTime();
  if (length > maximumSearchTimeMs) return { start, end: new Date(start.getTime() + maximumSearchTimeMs) };
  if (length <= minimumSearchTimeMs) return { start: new Date(end.getTime() - minimumSearchTimeMs), end };
  return { start, end };
}
