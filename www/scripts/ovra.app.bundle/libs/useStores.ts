import { useLayoutEffect, useState, useSyncExternalStore } from 'react';
import * as KZWEB2 from '../../api-v2';
import type { StoreHandle } from './appFlux';

/**
 * Draws the component again when what `select` takes from the stores has changed, and only then.
 * Select what is drawn: texts, numbers and flags cost least. The list of stores is read once.
 */
export function useStores<Selection>(
  stores: readonly StoreHandle<unknown>[],
  select: () => Selection,
): Selection {
  const selection = select();
  const [binding] = useState(() => new Binding(stores, select, selection));
  useLayoutEffect(() => binding.drew(select, selection));
  useSyncExternalStore(binding.subscribe, binding.countChanges);
  return selection;
}

/** Watches the stores of one component, and knows what the component has drawn. */
class Binding<Selection> {
  // React compares snapshots by identity, and a getter builds new records on every call: so it gets a count.
  #changes = 0;

  constructor(
    readonly stores: readonly StoreHandle<unknown>[],
    private select: () => Selection,
    private selection: Selection,
  ) {}

  drew(select: () => Selection, selection: Selection): void {
    this.select = select;
    this.selection = selection;
  }

  readonly countChanges = (): number => this.#changes;

  readonly subscribe = (redraw: () => void): (() => void) => {
    const onChange = () => {
      if (isSame(this.select(), this.selection)) return;
      this.#changes += 1;
      redraw();
    };
    const unsubscribes = this.stores.map((store) => store.listen(onChange));
    onChange(); // a store may have changed between the first drawing and now
    return () => {
      for (const unsubscribe of unsubscribes) unsubscribe();
    };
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
