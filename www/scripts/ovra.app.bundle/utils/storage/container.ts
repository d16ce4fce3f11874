import ApplicationActions from '../../actions/ApplicationActions';
import ServiceActions from '../../actions/ServiceActions';
import type { ContainerState, ContainerThunk } from '../../stores/container/ContainerState';
import { stateRead, stateReset } from '../../stores/container/reducer';
import { withoutCredentials } from '../../stores/container/WebService';
import { documentIn, isStoredDocument, type StoredDocument } from '../../types/StoredDocument';
import { loadStores } from './loadStores';
import type { Documents } from './replaceDocuments';
import { STORAGE_KEYS } from './StorageKeys';

/** Under this name the container's state is kept, and stands in a backup. */
export const CONTAINER_KEY = 'container';

/** What is kept from run to run: the page is measured anew. */
export const toStorageData = ({ service, settings, app, list }: ContainerState): object => ({
  service: { services: service.services },
  settings,
  app,
  list,
});

/** Takes over what was kept, and hands the web services to the flux stores. */
export const loadStorageData =
  (document: StoredDocument): ContainerThunk =>
  (dispatch, getState) => {
    dispatch(stateRead(document));
    ServiceActions.loadMigratedData(getState().service);
  };

/** What a backup holds of the container. */
export const exportData =
  (includeCredentials = false): ContainerThunk<Promise<Record<string, object>>> =>
  async (_dispatch, getState) => {
    const state = getState();
    const { services } = state.service;
    const service = { services: includeCredentials ? services : services.map(withoutCredentials) };
    return { [CONTAINER_KEY]: { ...toStorageData(state), service } };
  };

export const resetAllData = stateReset;

/** The names of a backup's sections. */
export const SECTIONS: readonly string[] = [CONTAINER_KEY, ...STORAGE_KEYS.map(({ key }) => key)];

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
      dispatch(loadStorageData(documentIn(content, CONTAINER_KEY)));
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

/** All that is to be stored. */
export const getDocuments: ContainerThunk<Documents> = (_dispatch, getState) => ({
  ...Object.fromEntries(STORAGE_KEYS.map(({ key, store }) => [key, store.toStorageData()])),
  [CONTAINER_KEY]: toStorageData(getState()),
});

const forgetAll: ContainerThunk = (dispatch) => {
  ApplicationActions.resetAllData();
  dispatch(resetAllData());
};
