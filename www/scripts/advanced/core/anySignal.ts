/** Aborts with the first of these signals, as `AbortSignal.any` does, which not all of our browsers have. */
export function anySignal(...signals: readonly AbortSignal[]): AbortSignal {
  const first = new AbortController();
  for (const signal of signals) {
    if (signal.aborted) first.abort();
    signal.addEventListener('abort', () => first.abort(), first);
  }
  return first.signal;
}
