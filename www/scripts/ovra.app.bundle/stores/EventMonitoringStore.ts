import EventMonitoringActions from '../actions/EventMonitoringActions';
import { createDocumentStore } from './createDocumentStore';

/** The event-monitoring profiles, and the one in use. */
const EventMonitoringStore = createDocumentStore(
  'EventMonitoringStore',
  'eventMonitoring',
  EventMonitoringActions.loadStorageData,
);
export default EventMonitoringStore;
