import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { AlertTopic, ConfigAlert, ConfigAlertError } from '../types/ConfigAlert';
import type { StoredDocument } from '../types/StoredDocument';

export type NewConfigAlert = ConfigAlertError & { service: KZWEB2.Service; topic?: AlertTopic };

/** What can happen to the alerts about the system itself. */
class SystemAlertsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Tells the user what went wrong while a web service, or a recorder behind it, was brought up. */
  addConfigAlert(alert: NewConfigAlert) {
    return alert;
  }

  dismissConfigAlert(alert: ConfigAlert) {
    return alert;
  }
}

const SystemAlertsActions = appFlux.createActions(SystemAlertsActionSet, 'SystemAlertsActions');
export default SystemAlertsActions;
