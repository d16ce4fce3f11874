import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What can happen to the alerts about the system itself. */
class SystemAlertsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const SystemAlertsActions = appFlux.createActions(SystemAlertsActionSet, 'SystemAlertsActions');
export default SystemAlertsActions;
