import { N_ } from '@brinmoor/localization/N_';
import type * as KZWEB2 from '../../api-v2';

/** What a push notification can be about. The values are stored with each subscription: never change them. */
export const PushNotificationTypes = {
  eventMonitoring: 'eventMonitoring',
  analyticRule: 'analyticRule',
} as const;

export type PushNotificationType = (typeof PushNotificationTypes)[keyof typeof PushNotificationTypes];

/** What can fail between this device and a web service that is to notify it. */
export const PushNotificationError = {
  register: 'register',
  unregister: 'unregister',
  subscribe: 'subscribe',
  unsubscribe: 'unsubscribe',
} as const;

/** Untranslated. */
const errorTexts = {
  [PushNotificationError.register]: N_('Push notifications could not be set up on a web service.'),
  [PushNotificationError.unregister]: N_('Push notifications could not be ended on a web service.'),
  [PushNotificationError.subscribe]: N_('A push notification could not be subscribed to.'),
  [PushNotificationError.unsubscribe]: N_('A push notification could not be unsubscribed from.'),
};
export default errorTexts;

/** How the push network knows this device. */
export type PushRegistration = {
  /** The device's token. */
  id: string;
  /** One of `PushNotificationClientType`. */
  type: number;
};

/** This device, as a web service knows it. */
export type PushClient = {
  service: KZWEB2.Service;
  /** Chosen by the web service. */
  id: string;
  /** How the device was registered in this run; missing where only an earlier one did so. */
  registration?: PushRegistration;
};
