import type * as KZWEB2 from '../../../api-v2';

/** Milliseconds between two recorders. To bring one up keeps the page busy for a while, and the first picture needs time there. */
const PAUSE = 50;

/** For each web service, when its next recorder may begin. */
const nextTimes = new WeakMap<KZWEB2.Service, number>();

/**
 * Begins with the recorders of a web service as they come, at short intervals. None waits for what another one answers. The
 * returned function ends what `begin` has begun.
 */
export function beginOneByOne({ service }: KZWEB2.Server, begin: () => () => void): () => void {
  const now = performance.now();
  const time = Math.max(now, nextTimes.get(service) ?? 0);
  nextTimes.set(service, time + PAUSE);
  let end: (() => void) | undefined;
  const timer = setTimeout(() => {
    end = begin();
  }, time - now);
  return () => {
    clearTimeout(timer);
    end?.();
  };
}
