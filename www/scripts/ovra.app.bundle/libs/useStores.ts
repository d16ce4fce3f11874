import { useState, useSyncExternalStore } from 'react';
import { changesInPlace } from './changesInPlace';
import { createSubscription } from './flux/createSubscription';
import { collectReads, isUpToDate, type Reads } from './flux/reads';

/**
 * Draws the component again when what `select` takes from the stores has changed, and only then. It follows those
 * that `select` reads, however deep in their getters. Select what is drawn: texts, numbers and flags cost least.
 *
 * @param isUnchanged compares it with what was selected before. `isSame` is for a picture that never changes, and for a list
 * whose rows select for themselves how a live object is: then only that counts which ones there are
 */
export function useStores<Selection>(
  select: () => Selection,
  isUnchanged: (latest: Selection, before: Selection) => boolean = isDrawnSame,
): Selection {
  const [{ subscribe, listenTo }] = useState(createSubscription);
  const [drawn] = useState<{ latest?: Kept<Selection> }>({});
  return useSyncExternalStore(subscribe, keepWhileSame(select, isUnchanged, listenTo, drawn)).selection;
}

type Kept<Selection> = { selection: Selection };

/**
 * Gives the selection in a record that is the very same one until the selection changes: React compares records,
 * and a getter builds a new one on every call.
 *
 * @param drawn has that of the last drawing, so that what is made of an unchanged list isn't made anew with each
 */
function keepWhileSame<Selection>(
  select: () => Selection,
  isUnchanged: (latest: Selection, before: Selection) => boolean,
  listenTo: (reads: Reads) => void,
  drawn: { latest?: Kept<Selection> },
): () => Kept<Selection> {
  let reads: Reads = new Map();
  let kept: Kept<Selection> | undefined;
  return () => {
    if (kept && isUpToDate(reads)) return kept;
    const latest = collectReads(select);
    reads = latest.reads;
    listenTo(reads);
    kept ??= drawn.latest;
    if (!kept || !isUnchanged(latest.result, kept.selection)) kept = { selection: latest.result };
    drawn.latest = kept;
    return kept;
  };
}

const isDrawnSame = (one: unknown, other: unknown): boolean => isSame(one, other) && !changesInPlace(one);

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
