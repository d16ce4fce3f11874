import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What the user can set. */
class SettingsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const SettingsActions = appFlux.createActions(SettingsActionSet, 'SettingsActions');
export default SettingsActions;
