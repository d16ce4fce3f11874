/** What a push notification can be about. The values are stored with each subscription: never change them. */
export const PushNotificationTypes = {
  eventMonitoring: 'eventMonitoring',
  analyticRule: 'analyticRule',
} as const;

export type PushNotificationType = (typeof PushNotificationTypes)[keyof typeof PushNotificationTypes];
