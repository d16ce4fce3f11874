import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type {
  ConfigAlert,
  ConfigAlertError,
  OutOfDateWebServiceAlert,
  SystemAlert,
} from '../libs/SystemAlerts';
import type { StoredDocument } from '../types/StoredDocument';

export type NewConfigAlert = ConfigAlertError & { service: KZWEB2.Service };

/** What can happen to the alerts about the system itself. */
class SystemAlertsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Tells the user what went wrong while a web service, or a recorder behind it, was brought up. */
  addConfigAlert(alert: NewConfigAlert) {
    return alert;
  }

  /** Takes back what was told of a recorder, since that is over. */
  withdrawErrors(server: KZWEB2.Server) {
    return server;
  }

  /** Tells that the phone doesn't let this application have notifications. */
  addSilentPhoneAlert() {
    return {};
  }

  dismissSilentPhoneAlert() {
    return {};
  }

  dismissConfigAlert(alert: ConfigAlert) {
    return alert;
  }

  dismissOutOfDateWebServiceAlert(alert: OutOfDateWebServiceAlert) {
    return alert;
  }

  dismissWhatsNewAlert() {
    return {};
  }

  dismissNewAppAlert() {
    return {};
  }

  /** Dismisses all alerts that the user sees. */
  dismissAll(shown: readonly SystemAlert[]) {
    return shown;
  }
}

const SystemAlertsActions = appFlux.createActions(SystemAlertsActionSet, 'SystemAlertsActions');
export default SystemAlertsActions;
