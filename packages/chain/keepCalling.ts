import { runLater } from './runLater';

/** Hidden pages wake up once a second. Whoever comes a moment too late there waits for the next time. */
const EARLY = 0.95;

/**
 * Calls back after every interval until the returned function is called, also while the tab is hidden. Browsers soon let a
 * timer that repeats itself, or that another timer has set, run only once a minute there, but not one that is new.
 */
export function keepCalling(callback: () => unknown, interval: number): () => void {
  let timer: number | undefined;
  let isOver = false;
  const start = () => {
    clearInterval(timer);
    if (!isOver) timer = window.setInterval(run, document.hidden ? interval * EARLY : interval);
  };
  const renew = () => void (document.hidden && runLater(start));
  const run = () => {
    renew();
    callback();
  };
  start();
  renew();
  return () => {
    isOver = true;
    clearInterval(timer);
  };
}
