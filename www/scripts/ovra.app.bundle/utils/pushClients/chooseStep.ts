import type { Subscription } from '../../libs/push/Subscription';
import type { PushClient, PushRegistration } from '../../types/PushNotificationTypes';

/** What is known of one web service, and what the user wants of it. */
export type Situation = {
  registration: PushRegistration | undefined;
  client: PushClient | undefined;
  /** Whether the web service may have forgotten this device. */
  isCheckDue: boolean;
  wanted: readonly Subscription[];
  ending: readonly Subscription[];
  /** Whether it also notifies of something that its recorders have yet to list, such as those out of reach. */
  hasUnlisted: boolean;
  /** Whether the web service has taken a subscription, or has refused it since the last log-in. */
  isSettled(subscription: Subscription): boolean;
};

export type Step =
  | { kind: 'register'; registration: PushRegistration }
  | { kind: 'renewToken'; client: PushClient; registration: PushRegistration }
  | { kind: 'unregister'; client: PushClient }
  | { kind: 'subscribe' | 'unsubscribe'; client: PushClient; subscription: Subscription }
  /** The web service never knew of it. */
  | { kind: 'drop'; subscription: Subscription };

/** The next thing to tell a web service, if there is any. */
export function chooseStep({ registration, client, ...situation }: Situation): Step | undefined {
  const { isCheckDue, wanted, ending, hasUnlisted, isSettled } = situation;
  const [over] = ending;
  if (over && !over.getActive()) return { kind: 'drop', subscription: over };
  if (!registration) return undefined;

  const isRegistered = client?.registration !== undefined;
  if (!over && wanted.length === 0 && !hasUnlisted)
    return isRegistered ? { kind: 'unregister', client } : undefined;

  const next = wanted.find((subscription) => !isSettled(subscription));
  if (isCheckDue || (!isRegistered && (over || next))) return { kind: 'register', registration };
  if (!client?.registration) return undefined;
  if (client.registration !== registration) return { kind: 'renewToken', client, registration };
  if (over) return { kind: 'unsubscribe', client, subscription: over };
  return next && { kind: 'subscribe', client, subscription: next };
}
