import PushNotificationsActions from '../actions/PushNotificationsActions';
import { createDocumentStore } from './createDocumentStore';

/** What this device is notified of. */
const PushNotificationsStore = createDocumentStore(
  'PushNotificationsStore',
  'pushNotifications',
  PushNotificationsActions.loadStorageData,
);
export default PushNotificationsStore;
