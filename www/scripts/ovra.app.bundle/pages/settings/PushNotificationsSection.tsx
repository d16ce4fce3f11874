/** What this device is notified of. There is nothing to choose yet. */
export const PushNotificationsSection = () => null;
