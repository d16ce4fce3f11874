const listeners = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

/** Calls back whenever a new second has begun. All clocks share one timer, which rests while there is none. */
export function everySecond(listener: () => void): () => void {
  listeners.add(listener);
  timer ??= waitForSecond();
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    clearTimeout(timer);
    timer = undefined;
  };
}

/** Measures each second anew, or the clocks would fall behind. */
const waitForSecond = () =>
  setTimeout(
    () => {
      timer = waitForSecond();
      for (const listener of [...listeners]) listener();
    },
    1000 - (Date.now() % 1000),
  );
