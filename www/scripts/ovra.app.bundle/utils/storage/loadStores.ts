import { Logger } from '../../libs/Logger';
import { documentIn, type StoredDocument } from '../../types/StoredDocument';
import { STORAGE_KEYS } from './StorageKeys';

const logger = Logger.getLogger('storage');

/** Hands each persisted store its own document. One that cannot read it must not keep the others from theirs. */
export function loadStores(documents: StoredDocument): void {
  for (const { key, action } of STORAGE_KEYS) {
    try {
      action.loadStorageData(documentIn(documents, key));
    } catch (reason) {
      logger.error('load stored data', key, reason);
    }
  }
}
