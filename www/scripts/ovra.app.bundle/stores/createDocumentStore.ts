import { type ActionReference, appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';
import { PersistedStoreModel } from './PersistedStoreModel';

/** Makes a store that only keeps its document, from run to run and from backup to backup. */
export function createDocumentStore(
  name: string,
  storageKey: string,
  loadStorageData: ActionReference<StoredDocument>,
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

    static toExportData(): StoredDocument {
      return store.toStorageData();
    }
  }
  const store = appFlux.createStore(DocumentStoreModel, name);
  return store;
}
