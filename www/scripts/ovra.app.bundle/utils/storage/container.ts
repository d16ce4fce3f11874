import ServiceActions from '../../actions/ServiceActions';
import type { ContainerState, ContainerThunk } from '../../stores/container/ContainerState';
import { withoutCredentials } from '../../stores/container/WebService';
import { stateRead, stateReset } from '../../stores/container/wholeState';
import type { StoredDocument } from '../../types/StoredDocument';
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

/** All that is to be stored. */
export const getDocuments: ContainerThunk<Documents> = (_dispatch, getState) => ({
  ...Object.fromEntries(STORAGE_KEYS.map(({ key, store }) => [key, store.toStorageData()])),
  [CONTAINER_KEY]: toStorageData(getState()),
});
