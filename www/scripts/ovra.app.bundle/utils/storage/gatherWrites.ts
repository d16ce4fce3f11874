export type GatheredWrites = {
  /** Writes in a moment, once for all who ask until then. */
  later(): void;
  /** Writes what still waits at once. */
  flush(): void;
};

/**
 * Lets one write do for many changes, where a document is large or changes with every letter that is typed.
 *
 * @param patience milliseconds for which changes gather
 */
export function gatherWrites(write: () => void, patience = 1000): GatheredWrites {
  let timer: number | undefined;
  const flush = () => {
    if (timer === undefined) return;
    clearTimeout(timer);
    timer = undefined;
    write();
  };
  const later = () => {
    timer ??= window.setTimeout(flush, patience);
  };
  return { later, flush };
}
