/** Gives what can be ended by itself, and ends with the first of some signals at the latest. */
export function endingWith(...signals: readonly (AbortSignal | undefined)[]): AbortController {
  const own = new AbortController();
  for (const signal of signals) {
    if (signal?.aborted) own.abort();
    signal?.addEventListener('abort', () => own.abort(), { signal: own.signal });
  }
  return own;
}
