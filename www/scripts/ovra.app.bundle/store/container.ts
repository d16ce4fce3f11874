import ApplicationActions from '../actions/ApplicationActions';
import ServiceActions from '../actions/ServiceActions';
import { documentIn, isStoredDocument, type StoredDocument } from '../types/StoredDocument';
import { loadStores } from '../utils/storage/loadStores';
import { STORAGE_KEYS } from '../utils/storage/StorageKeys';
import type { ContainerState, ContainerThunk } from './ContainerState';
import { stateRead, stateReset } from './reducer';
import { withoutCredentials } from './WebService';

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

/** Puts a backup, or the built-in defaults, in the place of everything that is known. */
export const importStorageData =
  (content: unknown): ContainerThunk =>
  (dispatch, getState) => {
    if (!isBackup(content)) throw new TypeError('This is no backup.');
    const stored = STORAGE_KEYS.map(({ key, store }) => [key, store.toStorageData()]);
    const before = { ...Object.fromEntries(stored), [CONTAINER_KEY]: toStorageData(getState()) };
    try {
      dispatch(forgetAll);
      dispatch(loadStorageData(documentIn(content, CONTAINER_KEY)));
      ApplicationActions.applyRestoreData(content);
    } catch (reason) {
      // Half a backup would be neither the old configuration nor the new one. In the order of a start.
      dispatch(forgetAll);
      loadStores(before);
      dispatch(loadStorageData(documentIn(before, CONTAINER_KEY)));
      throw reason;
    }
  };

/** Everything else would only be emptied by a file of another application. */
const isBackup = (content: unknown): content is StoredDocument =>
  isStoredDocument(content) &&
  [CONTAINER_KEY, ...STORAGE_KEYS.map(({ key }) => key)].some((key) => isStoredDocument(content[key]));

const forgetAll: ContainerThunk = (dispatch) => {
  ApplicationActions.resetAllData();
  dispatch(resetAllData());
};
