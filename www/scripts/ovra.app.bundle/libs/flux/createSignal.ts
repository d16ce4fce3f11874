import { noteRead, type Readable } from './reads';

/**
 * For what changes outside of any store: whoever has looked at it in `useStores` or `followStores` hears of it, once for all that
 * changes together.
 */
export function createSignal() {
  const listeners = new Set<() => void>();
  let changes = {};
  let isTold = true;
  const source: Readable = {
    getState: () => changes,
    listen(callback) {
      listeners.add(callback);
      return () => listeners.delete(callback);
    },
  };
  return {
    /** To be called by whatever looks at it. */
    noteRead: () => noteRead(source),
    announce(): void {
      changes = {};
      if (!isTold) return;
      isTold = false;
      queueMicrotask(() => {
        isTold = true;
        for (const listener of [...listeners]) listener();
      });
    },
  };
}
