import { PASSING } from '../tuning';

// To open or release a decoder takes the browser long. When sixteen panels change at once, it is done in passing: a pair
// for each refresh of the screen, or as many as fit, so that the page goes on moving and never holds twice the decoders.

const releases: (() => void)[] = [];
const openings: (() => void)[] = [];

/** Never in the same task: the page that follows may still be drawn in it. */
export function releaseInPassing(release: () => void): void {
  if (isIdle()) setTimeout(work);
  releases.push(release);
}

/** The first one is opened in the same task, unless decoders are being released. */
export function openInPassing(open: () => void): void {
  if (isIdle()) queueMicrotask(work);
  openings.push(open);
}

const isIdle = () => releases.length + openings.length === 0;

function work(): void {
  const end = performance.now() + PASSING.time;
  do {
    for (const jobs of [releases, openings]) {
      try {
        jobs[0]?.();
      } catch (error) {
        reportError(error); // the others still get their turn
      }
      jobs.shift();
    }
  } while (!isIdle() && performance.now() < end);
  if (!isIdle()) setTimeout(work, PASSING.interval);
}
