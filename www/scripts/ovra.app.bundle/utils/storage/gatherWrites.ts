/** Milliseconds for which changes gather before they are written. */
const PATIENCE = 1000;

export type GatheredWrites = {
  /** Writes in a moment, once for all who ask until then. */
  later(): void;
  /** Writes what still waits at once. */
  flush(): void;
};

/** Lets one write do for many changes, where a document is large or changes with every letter that is typed. */
export function gatherWrites(write: () => void): GatheredWrites {
  let timer: number | undefined;
  const flush = () => {
    if (timer === undefined) return;
    clearTimeout(timer);
    timer = undefined;
    write();
  };
  const later = () => {
    timer ??= window.setTimeout(flush, PATIENCE);
  };
  return { later, flush };
}
