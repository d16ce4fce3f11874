import { noop } from 'es-toolkit';
import { useSyncExternalStore } from 'react';
import * as KZWEB2 from '../../api-v2';
import { collectReads, isUpToDate, type Readable, type Reads } from './flux/reads';

/**
 * Draws the component again when what `select` takes from the stores has changed, and only then. It listens to those
 * that `select` has read the last time, however deep in their getters. Select what is drawn: texts, numbers and flags
 * cost least.
 */
export function useStores<Selection>(select: () => Selection): Selection {
  const { subscribe, getSnapshot } = trackSelection(select);
  return useSyncExternalStore(subscribe, getSnapshot).selection;
}

/**
 * Gives the selection in a record that is the very same one until the selection changes: React compares records,
 * and a getter builds a new one on every call.
 *
 * Every drawing has a record of its own, and React subscribes to that of the drawing on the screen. So one that it gives
 * up changes nothing.
 */
function trackSelection<Selection>(select: () => Selection) {
  let reads: Reads = new Map();
  let kept: { selection: Selection } | undefined;
  let listenToReads = noop;

  const getSnapshot = () => {
    if (kept && isUpToDate(reads)) return kept;
    const latest = collectReads(select);
    reads = latest.reads;
    listenToReads();
    if (!kept || !isSame(latest.result, kept.selection)) kept = { selection: latest.result };
    return kept;
  };

  const subscribe = (onChange: () => void) => {
    const unsubscribes = new Map<Readable, () => void>();
    listenToReads = () => {
      for (const store of reads.keys()) {
        if (!unsubscribes.has(store)) unsubscribes.set(store, store.listen(onChange));
      }
    };
    listenToReads();
    return () => {
      listenToReads = noop;
      for (const unsubscribe of unsubscribes.values()) unsubscribe();
    };
  };

  return { subscribe, getSnapshot };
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
