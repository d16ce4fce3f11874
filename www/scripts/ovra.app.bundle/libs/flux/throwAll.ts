/** Throws what went wrong along the way, if anything did: one fault must neither stop the rest nor go unheard. */
export function throwAll(failures: readonly unknown[]): void {
  if (failures.length > 1) throw new AggregateError(failures, failures.join('\n'));
  if (failures.length === 1) throw failures[0];
}
