import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What can happen to the subscriptions to push notifications. */
class PushNotificationsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const PushNotificationsActions = appFlux.createActions(
  PushNotificationsActionSet,
  'PushNotificationsActions',
);
export default PushNotificationsActions;
