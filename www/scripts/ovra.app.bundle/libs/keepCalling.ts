import { runLater } from './flux/runLater';

/**
 * Calls back after every interval until the returned function is called, also while the tab is hidden. Browsers soon let a
 * timer that repeats itself run only once a minute there, but not one that is new.
 */
export function keepCalling(callback: () => unknown, interval: number): () => void {
  let timer: number | undefined;
  const start = () => {
    timer = window.setInterval(run, interval);
  };
  const run = () => {
    if (document.hidden) runLater(renew);
    callback();
  };
  const renew = () => {
    if (timer === undefined) return;
    clearInterval(timer);
    start();
  };
  start();
  return () => {
    clearInterval(timer);
    timer = undefined;
  };
}
