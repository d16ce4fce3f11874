import type { StoreHandle } from './appFlux';

/**
 * Calls back at once, and soon after every change of some of the stores, until the returned function is called. That is
 * outside of any dispatch, so the callback may fire actions.
 */
export function followStores(stores: readonly StoreHandle<unknown>[], callback: () => void): () => void {
  let state: 'idle' | 'due' | 'over' = 'due';
  const run = () => {
    if (state === 'over') return;
    state = 'idle';
    callback();
  };
  const unsubscribes = stores.map((store) =>
    store.listen(() => {
      if (state !== 'idle') return;
      state = 'due';
      queueMicrotask(run);
    }),
  );
  run();
  return () => {
    state = 'over';
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}
