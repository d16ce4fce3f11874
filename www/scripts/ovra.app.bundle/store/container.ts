import ApplicationActions from '../actions/ApplicationActions';
import ServiceActions from '../actions/ServiceActions';
import { credentials } from '../host/credentials';
import { PageTypes } from '../libs/PageTypes';
import { documentIn, isStoredDocument, type StoredDocument } from '../types/StoredDocument';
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

export const resetAllData = (): ContainerThunk => (dispatch) => {
  dispatch(stateReset());
  credentials.removeAll();
};

/** Puts a backup, or the built-in defaults, in the place of everything that is known. */
export const importStorageData =
  (content: unknown): ContainerThunk =>
  (dispatch) => {
    if (!isStoredDocument(content) || Array.isArray(content)) throw new TypeError('A backup is an object.');
    ApplicationActions.resetAllData();
    dispatch(resetAllData());
    dispatch(loadStorageData(documentIn(content, CONTAINER_KEY)));
    ApplicationActions.applyRestoreData(content);
    // The reset has taken the agreement back: where one is required, the user is led to it again.
    ApplicationActions.changePage(PageTypes.start);
  };
