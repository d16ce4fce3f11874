/** Makes a function that works at the end of the running task, once for all calls until then. */
export function oncePerTask(work: () => unknown): () => void {
  let isDue = false;
  return () => {
    if (isDue) return;
    isDue = true;
    queueMicrotask(() => {
      isDue = false;
      work();
    });
  };
}
