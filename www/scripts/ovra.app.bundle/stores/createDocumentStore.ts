import ApplicationActions from '../actions/ApplicationActions';
import { type ActionReference, appFlux, StoreModel } from '../libs/appFlux';
import { isStoredDocument, type StoredDocument } from '../types/StoredDocument';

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
  class DocumentStoreModel extends StoreModel<{ document: StoredDocument }> {
    constructor() {
      super({ document: {} });
      this.bindListeners({
        onLoadStorageData: loadStorageData,
        onApplyRestoreData: ApplicationActions.applyRestoreData,
        onResetAllData: ApplicationActions.resetAllData,
      });
    }

    onLoadStorageData(document: StoredDocument) {
      this.setState({ document });
    }

    onApplyRestoreData(backup: StoredDocument) {
      const own = backup[storageKey];
      if (!isStoredDocument(own)) return this.preventChange();
      this.onLoadStorageData(own);
    }

    onResetAllData() {
      this.recycle();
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
