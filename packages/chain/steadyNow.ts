/** Milliseconds by which the two clocks of a browser must part before that counts as sleep. */
const LEAST_SLEEP = 1000;

/** In whole milliseconds, since sums with fractions are inexact. */
const getGap = () => Math.round(Date.now() - performance.now());

let gap = getGap();
let slept = 0;

/**
 * Milliseconds on a clock that nobody sets, and that runs on while the device sleeps: for whatever must not be older than it
 * looks. `performance.now()` may stand still meanwhile. Where somebody sets the clock of the device ahead, things grow old early.
 */
export function steadyNow(): number {
  const change = getGap() - gap;
  if (Math.abs(change) > LEAST_SLEEP) {
    gap += change;
    slept += Math.max(change, 0);
  }
  return performance.now() + slept;
}
