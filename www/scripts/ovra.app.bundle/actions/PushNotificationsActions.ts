import { appFlux } from '../libs/appFlux';
import type { Subscription } from '../libs/push/Subscription';
import type { PushRegistration } from '../types/PushNotificationTypes';
import type { StoredDocument } from '../types/StoredDocument';

/** What can happen to the subscriptions to push notifications. */
class PushNotificationsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Says whether this device can be notified. */
  setEnabled(isEnabled: boolean) {
    return isEnabled;
  }

  /** Tells how the push network knows this device from now on. */
  setDeviceRegistration(registration: PushRegistration) {
    return registration;
  }

  addSubscription(subscription: Subscription) {
    return subscription;
  }

  /** Ends a subscription that the store has given. */
  removeSubscription(subscription: Subscription) {
    return subscription;
  }

  clearErrors() {
    return {};
  }
}

const PushNotificationsActions = appFlux.createActions(
  PushNotificationsActionSet,
  'PushNotificationsActions',
);
export default PushNotificationsActions;
