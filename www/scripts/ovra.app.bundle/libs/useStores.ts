import { useState, useSyncExternalStore } from 'react';
import * as KZWEB2 from '../../api-v2';
import type { StoreHandle } from './appFlux';

type Stores = readonly StoreHandle<unknown>[];

/**
 * Draws the component again when what `select` takes from the stores has changed, and only then.
 * Select what is drawn: texts, numbers and flags cost least. The list of stores is read once.
 */
export function useStores<Selection>(stores: Stores, select: () => Selection): Selection {
  const [subscribe] = useState(() => subscribeTo(stores));
  return useSyncExternalStore(subscribe, keepWhileSame(stores, select)).selection;
}

const subscribeTo = (stores: Stores) => (onChange: () => void) => {
  const unsubscribes = stores.map((store) => store.listen(onChange));
  return () => {
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
};

/**
 * Gives the selection in a record that is the very same one until the selection changes: React compares records,
 * and a getter builds a new one on every call.
 */
function keepWhileSame<Selection>(stores: Stores, select: () => Selection): () => { selection: Selection } {
  let states: readonly unknown[] = [];
  let kept: { selection: Selection } | undefined;
  return () => {
    if (kept && stores.every((store, index) => store.getState() === states[index])) return kept;
    const selection = select();
    states = stores.map((store) => store.getState());
    if (!kept || !isSame(selection, kept.selection)) kept = { selection };
    return kept;
  };
}

/**
 * Lists and plain records are compared by what they hold, everything else by identity. A web service or a
 * recorder always counts as changed, since there is one live object for each and it changes in place.
 */
export function isSame(one: unknown, other: unknown): boolean {
  if (typeof one !== 'object' || one === null) return Object.is(one, other);
  if (one instanceof KZWEB2.Server || one instanceof KZWEB2.Service) return false;
  if (one === other) return true;
  if (typeof other !== 'object' || other === null) return false;
  if (Array.isArray(one)) {
    return (
      Array.isArray(other) &&
      one.length === other.length &&
      one.every((element, index) => isSame(element, other[index]))
    );
  }
  if (Object.getPrototypeOf(one) !== Object.prototype || Object.getPrototypeOf(other) !== Object.prototype) {
    return false;
  }
  const names = Object.keys(one);
  return (
    names.length === Object.keys(other).length &&
    names.every(
      (name) => name in other && isSame(one[name as keyof typeof one], other[name as keyof typeof other]),
    )
  );
}
