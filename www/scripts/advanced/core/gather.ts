/** Milliseconds. A burst of news, as when many systems come up, is drawn so often. */
const PERIOD = 250;

/**
 * Makes a function that works at the end of the running task, once for all calls until then. After that it rests for a moment, and
 * works once more for all that was asked meanwhile.
 */
export function gather(work: () => unknown): () => void {
  let state: 'ready' | 'resting' | 'due' = 'ready';
  const run = () => {
    state = 'resting';
    setTimeout(() => {
      if (state === 'due') run();
      else state = 'ready';
    }, PERIOD);
    work();
  };
  return () => {
    if (state === 'ready') queueMicrotask(run);
    state = 'due';
  };
}
