import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What can happen to event-monitoring profiles. */
class EventMonitoringActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const EventMonitoringActions = appFlux.createActions(EventMonitoringActionSet, 'EventMonitoringActions');
export default EventMonitoringActions;
