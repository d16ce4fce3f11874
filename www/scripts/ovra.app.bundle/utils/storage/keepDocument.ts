import { appFlux } from '../../libs/appFlux';
import { writeDocument } from './documents';
import type { StorageEntry } from './StorageKeys';

/** Milliseconds for which the changes of a large document gather before it is written. */
const PATIENCE = 1000;

/** Writes a store's document after its changes, until the returned function is called. */
export function keepDocument({ key, store, writeAtOnceAfter }: StorageEntry): () => void {
  if (!writeAtOnceAfter) return store.listen(() => writeDocument(key, () => store.toStorageData()));

  let timer: number | undefined;
  let latest: object | undefined;
  const write = () => {
    if (timer === undefined) return;
    clearTimeout(timer);
    timer = undefined;
    const document = store.toStorageData();
    if (document !== latest) writeDocument(key, () => document);
    latest = document;
  };
  const unsubscribes = [
    store.listen(() => {
      timer ??= window.setTimeout(write, PATIENCE);
    }),
    ...writeAtOnceAfter.map((action) => appFlux.listenTo(action, write)),
  ];
  return () => {
    write();
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}
