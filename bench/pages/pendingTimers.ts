/**
 * Gives the page `pendingTimers`: those that are set and have not gone off. This runs before everything else, so that
 * nothing holds the browser's own functions.
 */
Object.assign(
  window,
  (() => {
    const pendingTimers = new Set<number>();
    const { setTimeout, clearTimeout, setInterval, clearInterval } = window;
    return {
      pendingTimers,
      setTimeout(callback: (...args: unknown[]) => void, delay?: number, ...args: unknown[]) {
        const run = () => {
          pendingTimers.delete(id);
          callback(...args);
        };
        const id = setTimeout(run, delay);
        pendingTimers.add(id);
        return id;
      },
      setInterval(callback: (...args: unknown[]) => void, delay?: number, ...args: unknown[]) {
        const id = setInterval(callback, delay, ...args);
        pendingTimers.add(id);
        return id;
      },
      clearTimeout(id: number) {
        pendingTimers.delete(id);
        clearTimeout(id);
      },
      clearInterval(id: number) {
        pendingTimers.delete(id);
        clearInterval(id);
      },
    };
  })(),
);
