import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What can happen to a camera. */
class CameraActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const CameraActions = appFlux.createActions(CameraActionSet, 'CameraActions');
export default CameraActions;
