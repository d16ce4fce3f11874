import { noop } from 'es-toolkit';
import type { Readable, Reads } from './reads';

/** Listens to all that somebody has read so far. What they read no longer costs them a comparison with each change. */
export function createSubscription() {
  const unsubscribes = new Map<Readable, () => void>();
  let onChange: (() => void) | undefined;
  return {
    listenTo(reads: Reads): void {
      for (const read of reads.keys()) {
        const store = read.store ?? read;
        if (!unsubscribes.has(store)) unsubscribes.set(store, onChange ? store.listen(onChange) : noop);
      }
    },
    subscribe(callback: () => void): () => void {
      onChange = callback;
      for (const store of unsubscribes.keys()) unsubscribes.set(store, store.listen(callback));
      return () => {
        onChange = undefined;
        for (const unsubscribe of unsubscribes.values()) unsubscribe();
      };
    },
  };
}
