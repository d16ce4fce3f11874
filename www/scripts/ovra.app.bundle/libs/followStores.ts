import { createSubscription } from './flux/createSubscription';
import { collectReads, isUpToDate, type Reads } from './flux/reads';

/**
 * Calls back at once, and soon after every change of a store that it has read the last time, until the returned function is
 * called. That is outside of any dispatch, so the callback may fire actions.
 *
 * What else decides comes after what is read: a callback that returns without having read anything isn't called again. One
 * that has to hear of a store in any case begins with its `getState()`.
 */
export function followStores(callback: () => void): () => void {
  const { listenTo, subscribe } = createSubscription();
  let reads: Reads = new Map();
  let state: 'idle' | 'due' | 'over' = 'due';
  const isOver = () => state === 'over';
  const run = () => {
    if (isOver()) return;
    const latest = new Map();
    try {
      collectReads(callback, latest);
    } finally {
      if (!isOver()) {
        reads = latest;
        state = 'idle';
        listenTo(reads);
        look(); // it may have changed something itself
      }
    }
  };
  const look = () => {
    if (state !== 'idle' || isUpToDate(reads)) return;
    state = 'due';
    queueMicrotask(run);
  };
  const unsubscribe = subscribe(look);
  run();
  return () => {
    state = 'over';
    unsubscribe();
  };
}
