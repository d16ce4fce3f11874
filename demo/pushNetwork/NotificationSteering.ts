/** A device that is notified, and of what. */
export type PushClient = {
  id: string;
  /** One of `PushNotificationClientType`. */
  type: number;
  token: string;
  /** The GUIDs of event-monitoring links. */
  links: string[];
  rules: { recorder: number; id: number }[];
};

/** What phones are notified of. */
export type NotificationSteering = {
  pushClients(): PushClient[];
  /** Has the push network carry anything at all to the phone of a token. */
  notify(token: string, notification: unknown): void;
  /** Says that no notifications can be sent by Firebase Cloud Messaging, as older web services do. */
  refuseFcm(isRefusing: boolean): void;
};
