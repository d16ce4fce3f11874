/**
 * Gives the page `wakeUps`: the times at which timers went off, by timer. One that repeats is known by its id. One that
 * is set anew each time is known by the text of its callback.
 */
Object.assign(window, {
  wakeUps: (() => {
    const wakeUps: Record<string, number[]> = {};
    let intervals = 0;

    for (const kind of [
      'setTimeout',
      'setInterval',
      'requestAnimationFrame',
      'requestIdleCallback',
    ] as const) {
      const set: (callback: () => void, ...rest: never[]) => number = window[kind].bind(window);
      const setCounted = (callback: (...args: unknown[]) => void, ...rest: never[]) => {
        const timer = `${kind} ${kind === 'setInterval' ? ++intervals : callback}`;
        const wake = (...args: unknown[]) => {
          wakeUps[timer] = [...(wakeUps[timer] ?? []), performance.now()];
          callback(...args);
        };
        return set(wake, ...rest);
      };
      Object.assign(window, { [kind]: setCounted });
    }
    return wakeUps;
  })(),
});
