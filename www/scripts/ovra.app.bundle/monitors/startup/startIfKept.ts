/**
 * For an effect that can't be taken back, since its end logs out. In development React runs each effect, ends it and
 * runs it again in one go: only the run that is kept starts. It does so outside any drawing and any dispatch.
 */
export function startIfKept(start: () => () => void): () => void {
  let isKept = true;
  let stop: (() => void) | undefined;
  queueMicrotask(() => {
    if (isKept) stop = start();
  });
  return () => {
    isKept = false;
    stop?.();
  };
}
