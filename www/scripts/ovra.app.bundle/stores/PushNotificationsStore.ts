import PushNotificationsActions from '../actions/PushNotificationsActions';
import { createDocumentStore } from './createDocumentStore';

const DocumentStore = createDocumentStore(
  'PushNotificationsStore',
  'pushNotifications',
  PushNotificationsActions.loadStorageData,
);

/** What this device is notified of. */
const PushNotificationsStore = Object.assign(DocumentStore, {
  /** Whether this device can be notified at all. So far none can. */
  getEnabled: (): boolean => false,
});
export default PushNotificationsStore;
