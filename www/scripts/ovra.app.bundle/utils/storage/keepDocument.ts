import { appFlux } from '../../libs/appFlux';
import { writeDocument } from './documents';
import { gatherWrites } from './gatherWrites';
import type { StorageEntry } from './StorageKeys';

/** Writes a store's document after its changes, until the returned function is called. */
export function keepDocument({ key, store, writeAtOnceAfter }: StorageEntry): () => void {
  if (!writeAtOnceAfter) return store.listen(() => writeDocument(key, () => store.toStorageData()));

  let latest = {};
  const { later, flush } = gatherWrites(() => {
    const document = store.toStorageData();
    if (document === latest) return;
    latest = document;
    writeDocument(key, () => latest);
  });
  const unsubscribes = [
    store.listen(later),
    ...writeAtOnceAfter.map((action) => appFlux.listenTo(action, flush)),
  ];
  return () => {
    flush();
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}
