/** Whatever has a state that changes, seen from within: to look at it there isn't noted. */
export type Readable = {
  getState(): unknown;
  /** Calls back after every change, until the returned function is called. */
  listen(callback: () => void): () => void;
  /** The store of which this is a part. Whoever has read several parts listens to it once. */
  store?: Readable;
};

/** What a function has read, each with the state in which it was. */
export type Reads = ReadonlyMap<Readable, unknown>;

/** Of the innermost function that is being watched. */
let notes: Map<Readable, unknown> | undefined;

/** Whoever gives away a part of a state tells so here. Outside of `collectReads` that costs nothing. */
export function noteRead(source: Readable): void {
  if (notes && !notes.has(source)) notes.set(source, source.getState());
}

/**
 * Runs a function, and tells what it has read, however deep. What another `collectReads` within it reads is not its own.
 *
 * @param reads filled as the function runs, and so of use also when it fails
 */
export function collectReads<Result>(
  run: () => Result,
  reads = new Map<Readable, unknown>(),
): { result: Result; reads: Reads } {
  const outer = notes;
  notes = reads;
  try {
    return { result: run(), reads };
  } finally {
    notes = outer;
  }
}

/** Runs a function, and notes nothing of what it reads. */
export function ignoreReads(run: () => void): void {
  const outer = notes;
  notes = undefined;
  try {
    run();
  } finally {
    notes = outer;
  }
}

/** Whether nothing has changed since. */
export function isUpToDate(reads: Reads): boolean {
  for (const [source, state] of reads) {
    if (source.getState() !== state) return false;
  }
  return true;
}
