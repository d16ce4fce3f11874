import { onTestFinished } from 'vitest';
import { stopAging } from './stopTimers';

/** Milliseconds. Polls wait longer; what works off a queue, or turns a camera, comes back sooner. */
const SHORTEST_POLL = 1000;

/**
 * Until the running test ends, polls and both clocks wait for `vi.advanceTimersByTime`. What works in short steps goes on by itself.
 *
 * @returns the way to count what goes on in short steps
 */
export function stopPolls(): () => number {
  const { setInterval, clearInterval } = window;
  stopAging('setInterval', 'clearInterval');
  const stopped = { setInterval: window.setInterval, clearInterval: window.clearInterval };
  onTestFinished(() => void Object.assign(window, stopped)); // or the real ones would not come back

  const steps = new Set<number | undefined>();
  const set = (run: () => void, interval = 0) => {
    if (interval >= SHORTEST_POLL) return stopped.setInterval(run, interval);
    const step = setInterval(run, interval);
    steps.add(step);
    return step;
  };
  const clear = (timer?: number) => {
    if (steps.delete(timer)) clearInterval(timer);
    else stopped.clearInterval(timer);
  };
  Object.assign(window, { setInterval: set, clearInterval: clear });
  return () => steps.size;
}
