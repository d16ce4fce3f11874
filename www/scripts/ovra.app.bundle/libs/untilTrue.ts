import { followStores } from './followStores';

/**
 * Waits until something is true that stores tell.
 *
 * @param patience milliseconds after which the wait ends in any case
 */
export function untilTrue(isTrue: () => boolean, patience: number): Promise<void> {
  return new Promise((resolve) => {
    const end = new AbortController();
    const timer = setTimeout(() => end.abort(), patience);
    const stop = followStores(() => {
      if (!end.signal.aborted && isTrue()) end.abort();
    });
    const finish = () => {
      clearTimeout(timer);
      stop();
      resolve();
    };
    if (end.signal.aborted) finish();
    else end.signal.addEventListener('abort', finish);
  });
}
