import { delay, noop } from 'es-toolkit';
import { UxConstants } from './UxConstants';

/**
 * Loads what works in the background, by an `import()`. Without a network it is tried again until it is there, since nobody
 * would see that it is missing. It rejects when the signal ends the attempts.
 */
export async function loadPersistently<Code>(load: () => Promise<Code>, signal?: AbortSignal): Promise<Code> {
  for (;;) {
    try {
      return await load();
    } catch {
      await delay(UxConstants.interval.medium, { signal });
    }
  }
}

/** Begins something whose code is loaded so, and ends it when the returned function is called. */
export function beginLate(load: () => Promise<() => () => void>): () => void {
  const end = new AbortController();
  const { signal } = end;
  const start = (begin: () => () => void) => {
    if (!signal.aborted) signal.addEventListener('abort', begin());
  };
  loadPersistently(load, signal).then(start, noop);
  return () => end.abort();
}
