import { useState, useSyncExternalStore } from 'react';
import { changesInPlace } from './changesInPlace';
import { createSubscription } from './flux/createSubscription';
import { collectReads, isUpToDate, type Reads } from './flux/reads';

/**
 * Draws the component again when what `select` takes from the stores has changed, and only then. It follows those
 * that `select` reads, however deep in their getters. Select what is drawn: texts, numbers and flags cost least.
 */
export function useStores<Selection>(select: () => Selection): Selection {
  const [{ subscribe, listenTo }] = useState(createSubscription);
  return useSyncExternalStore(subscribe, keepWhileSame(select, listenTo)).selection;
}

/**
 * Gives the selection in a record that is the very same one until the selection changes: React compares records,
 * and a getter builds a new one on every call.
 */
function keepWhileSame<Selection>(
  select: () => Selection,
  listenTo: (reads: Reads) => void,
): () => { selection: Selection } {
  let reads: Reads = new Map();
  let kept: { selection: Selection } | undefined;
  return () => {
    if (kept && isUpToDate(reads)) return kept;
    const latest = collectReads(select);
    reads = latest.reads;
    listenTo(reads);
    const isUnchanged = kept && isSame(latest.result, kept.selection) && !changesInPlace(latest.result);
    if (!kept || !isUnchanged) kept = { selection: latest.result };
    return kept;
  };
}

/** Lists and plain records are compared by what they hold, everything else by identity. */
export function isSame(one: unknown, other: unknown): boolean {
  if (typeof one !== 'object' || one === null) return Object.is(one, other);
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
