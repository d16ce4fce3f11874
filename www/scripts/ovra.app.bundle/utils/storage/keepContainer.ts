import { Logger } from '../../libs/Logger';
import store from '../../stores/container/index';
import { CONTAINER_KEY, loadStorageData, toStorageData } from './container';
import { readDocument, writeDocument } from './documents';

const logger = Logger.getLogger('storage');

/** Loads the container's state, and writes it again after every change until the returned function is called. */
export function keepContainer(): () => void {
  try {
    store.dispatch(loadStorageData(readDocument(CONTAINER_KEY)));
  } catch (reason) {
    logger.error('load stored data', CONTAINER_KEY, reason); // a flux store that fails must not end the start
  }
  return store.subscribe(() => writeDocument(CONTAINER_KEY, () => toStorageData(store.getState())));
}
