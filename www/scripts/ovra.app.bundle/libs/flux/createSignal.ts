import { noteRead, type Readable } from './reads';

/** For what changes outside of any store: whoever has looked at it in `useStores` or `followStores` hears of each change. */
export function createSignal() {
  const listeners = new Set<() => void>();
  let changes = {};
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
      for (const listener of [...listeners]) listener();
    },
  };
}
