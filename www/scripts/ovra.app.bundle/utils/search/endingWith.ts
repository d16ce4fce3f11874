/** Gives what can be ended by itself, and ends with a signal at the latest. */
export function endingWith(signal: AbortSignal): AbortController {
  const own = new AbortController();
  if (signal.aborted) own.abort();
  signal.addEventListener('abort', () => own.abort(), { signal: own.signal });
  return own;
}
