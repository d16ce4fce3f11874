import { appFlux } from '../libs/appFlux';
import type { Identity } from '../libs/connection/identity';
import type { Subscription } from '../libs/push/Subscription';
import type { PushClient, PushRegistration } from '../types/PushNotificationTypes';
import type { StoredDocument } from '../types/StoredDocument';

/** What a web service has said to a subscription, or to its end. Without an error text it has agreed. */
export type SubscriptionAnswer = { subscription: Subscription; errorText?: string };

export type IdentifiedClient = { client: PushClient; identity?: Identity };

/** The event of a link, or that of an analytic rule, whose list a recorder has yet to send. */
export type AwaitedEvent = 'link' | 'rule' | 'none';

/** What can happen to the subscriptions to push notifications. */
class PushNotificationsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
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

  /** Tells as what a web service knows this device. */
  setClient(client: PushClient) {
    return client;
  }

  /** Tells that a web service no longer knows this device. */
  removeClient(client: PushClient, errorText?: string) {
    return { client, errorText };
  }

  /** Tells that a web service has forgotten this device, which the user had it do by leaving it. */
  clientDismissed(client: PushClient) {
    return client;
  }

  /**
   * Tells how to recognise a web service that the user has left, so that it can be told to forget this device as soon as it is within
   * reach. Without an identity, it has refused to, and isn't asked again.
   */
  identifyClient(client: PushClient, identity?: Identity): IdentifiedClient {
    return { client, identity };
  }

  /** A subscription that the web service has never sent anything for goes, when it refuses. */
  subscribed(subscription: Subscription, errorText?: string): SubscriptionAnswer {
    return { subscription, errorText };
  }

  /** A subscription whose end is refused stays. */
  unsubscribed(subscription: Subscription, errorText?: string): SubscriptionAnswer {
    return { subscription, errorText };
  }

  clearErrors() {
    return {};
  }

  /** Tells what the notification that the user has opened last is still waiting for. */
  awaitEvent(awaited: AwaitedEvent) {
    return awaited;
  }
}

const PushNotificationsActions = appFlux.createActions(
  PushNotificationsActionSet,
  'PushNotificationsActions',
);
export default PushNotificationsActions;
