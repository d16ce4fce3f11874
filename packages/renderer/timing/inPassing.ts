import { BUSY_TIME } from '../tuning';

const jobs: (() => void)[] = [];

/**
 * Does what takes the browser long, such as opening or releasing a decoder, without holding up the page: when sixteen
 * panels change at once, it can be drawn in between. First come, first served, so that the decoders of the cameras that
 * go are free before those of the next ones are wanted.
 * @param isUrgent Whether it should be done at once if nothing else waits.
 */
export function doInPassing(job: () => void, isUrgent = false): void {
  if (jobs.push(job) > 1) return;
  if (isUrgent) queueMicrotask(work);
  else setTimeout(work);
}

function work(): void {
  const end = performance.now() + BUSY_TIME;
  do {
    try {
      jobs[0]?.();
    } catch (error) {
      reportError(error); // the others still get their turn
    }
    jobs.shift();
  } while (jobs.length > 0 && performance.now() < end);
  if (jobs.length > 0) setTimeout(work);
}
