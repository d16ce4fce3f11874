import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What can happen to this device as a display that others send video to. */
class VideoPushActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Says how many panels this device can show at once. */
  setMaxVideoPanels(count: number) {
    return count;
  }
}

const VideoPushActions = appFlux.createActions(VideoPushActionSet, 'VideoPushActions');
export default VideoPushActions;
