import type * as KZWEB2 from '../../api-v2';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import { textIn } from '../types/StoredDocument';
import { createDocumentStore } from './createDocumentStore';

const DocumentStore = createDocumentStore(
  'EventMonitoringStore',
  'eventMonitoring',
  EventMonitoringActions.loadStorageData,
);

/** The event-monitoring profiles, and the one in use. */
const EventMonitoringStore = Object.assign(DocumentStore, {
  getActiveProfileName: (): string | undefined =>
    textIn(DocumentStore.getState().document, 'activeProfileName') || undefined,

  /** The event that the active profile is showing. No events are received yet. */
  getActiveEvent: (): KZWEB2.EventMonitorLinkEvent | undefined => undefined,
});
export default EventMonitoringStore;
