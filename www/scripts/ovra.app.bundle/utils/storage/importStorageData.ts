import ApplicationActions from '../../actions/ApplicationActions';
import VideoPushActions from '../../actions/VideoPushActions';
import type { ContainerThunk } from '../../stores/container/ContainerState';
import VideoPushStore from '../../stores/VideoPushStore';
import { documentIn, isStoredDocument, type StoredDocument } from '../../types/StoredDocument';
import {
  CONTAINER_KEY,
  getDocuments,
  loadStorageData,
  resetAllData,
  SECTIONS,
  withOwnAnswer,
} from './container';
import { loadStores } from './loadStores';
import type { Documents } from './replaceDocuments';

/** Whether something has at least one section of a backup, and none of a wrong shape. */
export function isBackup(content: unknown): content is StoredDocument {
  if (!isStoredDocument(content)) return false;
  const sections = SECTIONS.map((key) => content[key]).filter((section) => section !== undefined);
  return (
    sections.length > 0 && sections.every((section) => isStoredDocument(section) && !Array.isArray(section))
  );
}

/**
 * Puts a backup in the place of everything that is known, in one synchronous run: nothing is drawn between the reset
 * and the new data. This is the part of `importBackup` that changes the stores.
 *
 * @param commit gets the new documents; when it throws, the old configuration comes back
 */
export const importStorageData =
  (content: unknown, commit?: (documents: Documents) => void): ContainerThunk =>
  (dispatch) => {
    if (!isBackup(content)) throw new TypeError('This is no backup.');
    const before = dispatch(getDocuments);
    try {
      dispatch(forgetAll);
      // Which display this device is decides what it takes from the backup.
      VideoPushActions.loadStorageData(documentIn(before, VideoPushStore.storageKey));
      const own = documentIn(before, CONTAINER_KEY);
      dispatch(loadStorageData(withOwnAnswer(documentIn(content, CONTAINER_KEY), own)));
      ApplicationActions.applyRestoreData(content);
      commit?.(dispatch(getDocuments));
    } catch (reason) {
      // Half a backup would be neither the old configuration nor the new one.
      dispatch(forgetAll);
      ApplicationActions.applyRestoreData({}); // the start that follows waits for this, or for the language
      loadStores(before);
      dispatch(loadStorageData(documentIn(before, CONTAINER_KEY)));
      throw reason;
    }
  };

const forgetAll: ContainerThunk = (dispatch) => {
  ApplicationActions.resetAllData();
  dispatch(resetAllData());
};
