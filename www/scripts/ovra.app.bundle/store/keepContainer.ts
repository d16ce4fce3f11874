import { readDocument, writeDocument } from '../utils/storage/documents';
import { CONTAINER_KEY, loadStorageData, toStorageData } from './container';
import store from './index';

/** Loads the container's state, and writes it again after every change until the returned function is called. */
export function keepContainer(): () => void {
  store.dispatch(loadStorageData(readDocument(CONTAINER_KEY)));
  let written = store.getState();
  return store.subscribe(() => {
    const state = store.getState();
    const { service, settings, app, list } = state;
    const isSame =
      service === written.service &&
      settings === written.settings &&
      app === written.app &&
      list === written.list;
    if (isSame) return;
    written = state;
    writeDocument(CONTAINER_KEY, toStorageData(state));
  });
}
