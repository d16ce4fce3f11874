import ApplicationActions from '../../actions/ApplicationActions';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { Logger } from '../../libs/Logger';
import { PageTypes } from '../../libs/PageTypes';
import { readDocument } from './documents';
import { keepDocument } from './keepDocument';
import { loadStores } from './loadStores';
import { STORAGE_KEYS } from './StorageKeys';
import './scrollViewPlace'; // a reset of all data ends that, too

const logger = Logger.getLogger('storage');

/** Loads what every persisted store has kept, and writes it again after each change. One is made for each run. */
export class StorageManager {
  constructor() {
    if (!DeviceUtils.deviceSupportsStorageType('localStorage')) {
      logger.warn('Local storage is not available, settings will not be saved');
      ApplicationActions.changePage(PageTypes.start); // an agreement comes first even so
      return;
    }
    const documents = Object.fromEntries(STORAGE_KEYS.map(({ key }) => [key, readDocument(key)]));
    loadStores(documents);
    const isFirstRun = Object.values(documents).every((document) => Object.keys(document).length === 0);
    ApplicationActions.setFirstRun(isFirstRun);

    // Only now, so that loading writes nothing.
    for (const entry of STORAGE_KEYS) entry.handler = keepDocument(entry);
  }

  /** Writes nothing any more. */
  cleanup(): void {
    for (const entry of STORAGE_KEYS) {
      entry.handler?.();
      entry.handler = undefined;
    }
  }
}
