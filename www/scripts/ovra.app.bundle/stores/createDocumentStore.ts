import { type ActionReference, appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';
import { PersistedStoreModel } from './PersistedStoreModel';

type Options = {
  /** Set where nothing of the document is of use without its passwords: a backup without them leaves it out. */
  needsCredentials?: boolean;
};

/** Makes a store that only keeps its document, from run to run and from backup to backup. */
export function createDocumentStore(
  name: string,
  storageKey: string,
  loadStorageData: ActionReference<StoredDocument>,
  { needsCredentials = false }: Options = {},
) {
  class DocumentStoreModel extends PersistedStoreModel<{ document: StoredDocument }> {
    constructor() {
      super({ document: {} }, storageKey, loadStorageData);
    }

    onLoadStorageData(document: StoredDocument) {
      this.setState({ document });
    }

    static readonly storageKey = storageKey;

    static toStorageData(): StoredDocument {
      return store.getState().document;
    }

    static toExportData(includeCredentials = false): StoredDocument {
      return needsCredentials && !includeCredentials ? {} : store.toStorageData();
    }
  }
  const store = appFlux.createStore(DocumentStoreModel, name);
  return store;
}
