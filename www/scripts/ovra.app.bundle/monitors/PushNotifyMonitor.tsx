/** Will register for push notifications and open what they tell of. It holds its place in the root until then. */
export const PushNotifyMonitor = () => null;
