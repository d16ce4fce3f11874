import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What the recorders allow. */
class PermissionsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const PermissionsActions = appFlux.createActions(PermissionsActionSet, 'PermissionsActions');
export default PermissionsActions;
