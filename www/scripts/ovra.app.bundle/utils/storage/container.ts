import ServiceActions from '../../actions/ServiceActions';
import type { ContainerState, ContainerThunk } from '../../stores/container/ContainerState';
import { withoutCredentials } from '../../stores/container/WebService';
import { stateRead, stateReset } from '../../stores/container/wholeState';
import { documentIn, type StoredDocument } from '../../types/StoredDocument';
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

/**
 * What a backup holds of the container. Whether usage statistics may be sent isn't in it: whoever gets the backup hasn't been asked.
 */
export const exportData =
  (includeCredentials = false): ContainerThunk<Promise<Record<string, object>>> =>
  async (_dispatch, getState) => {
    const {
      service: { services },
      settings: { enableUsageStats, ...settings },
      list,
    } = getState();
    const service = { services: includeCredentials ? services : services.map(withoutCredentials) };
    return { [CONTAINER_KEY]: { service, settings, list } };
  };

/** Gives the container's part of a backup with this device's own answer about usage statistics, also where an older backup has one. */
export const withOwnAnswer = (backup: StoredDocument, own: StoredDocument): StoredDocument => ({
  ...backup,
  app: own.app,
  settings: {
    ...documentIn(backup, 'settings'),
    enableUsageStats: documentIn(own, 'settings').enableUsageStats,
  },
});

export const resetAllData = stateReset;

/** The names of a backup's sections. */
export const SECTIONS: readonly string[] = [CONTAINER_KEY, ...STORAGE_KEYS.map(({ key }) => key)];

/** All that is to be stored. */
export const getDocuments: ContainerThunk<Documents> = (_dispatch, getState) => ({
  ...Object.fromEntries(STORAGE_KEYS.map(({ key, store }) => [key, store.toStorageData()])),
  [CONTAINER_KEY]: toStorageData(getState()),
});
