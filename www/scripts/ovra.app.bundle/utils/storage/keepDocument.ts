import { appFlux } from '../../libs/appFlux';
import { writeDocument } from './documents';
import { gatherWrites } from './gatherWrites';
import type { StorageEntry } from './StorageKeys';

/** Milliseconds. A phone stands still for a tenth of a second while it writes what it knows of 5,000 cameras. */
const PATIENCE = 60_000;

/** Writes a store's document after its changes, until the returned function is called. */
export function keepDocument({ key, store, writeAtOnceAfter }: StorageEntry): () => void {
  if (!writeAtOnceAfter) return store.listen(() => writeDocument(key, () => store.toStorageData()));

  let latest = {};
  const { later, flush } = gatherWrites(() => {
    const document = store.toStorageData();
    if (document === latest) return;
    latest = document;
    writeDocument(key, () => latest);
  }, PATIENCE);
  const unsubscribes = [
    store.listen(later),
    ...writeAtOnceAfter.map((action) => appFlux.listenTo(action, flush)),
  ];
  return () => {
    flush();
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}
