import { onTestFinished } from 'vitest';

const MINUTE = 60_000;

/** Milliseconds: what is due a minute after something else may be begun some seconds later. */
const LONG = 50_000;

/** Lets what is to happen in a minute or later wait until the returned function is called, which says in how many minutes it was due. */
export function stopLongTimers(): () => number | undefined {
  const { setTimeout, clearTimeout } = window;
  const waiting = new Map<number, { run: () => void; delay: number }>();
  const set = (run: () => void, delay = 0) => {
    const timer = setTimeout(delay < LONG ? run : () => undefined, delay);
    if (delay >= LONG) waiting.set(timer, { run, delay });
    return timer;
  };
  const clear = (timer?: number) => {
    if (timer !== undefined) waiting.delete(timer);
    clearTimeout(timer);
  };
  Object.assign(window, { setTimeout: set, clearTimeout: clear });
  onTestFinished(() => void Object.assign(window, { setTimeout, clearTimeout }));
  return () => {
    const [next] = waiting;
    if (!next) return undefined;
    const [timer, { run, delay }] = next;
    clear(timer);
    run();
    return Math.round(delay / MINUTE);
  };
}
