import type { PublicationCallback, Topic } from '../../api-v2/channel/Subscription';
import type { Trigger } from '../../api-v2/events/Trigger';
import { pubSubTopic } from '../../api-v2/head/channelTypes';
import type { ItemId } from '../../api-v2/ItemId';
import type { Server } from '../../api-v2/Server';
import { SubscriptionManager } from '../systems/SubscriptionManager';

/** What a system tells by itself of one of its cameras or soft triggers. */
export type News =
  | { readonly kind: 'camera'; readonly id: ItemId; readonly change: { motion: boolean } | { loss: boolean } }
  | { readonly kind: 'trigger'; readonly id: ItemId; readonly change: { triggerState: number } };

type Listener = (server: Server, news: News) => void;

const followed = new Map<Listener, readonly Server[]>();
let subscriptions: SubscriptionManager | undefined;

/** Has a listener hear the news of these systems, and of no others any more. Each is subscribed once for all listeners. */
export function followNews(listener: Listener, servers: readonly Server[]): void {
  const before = followed.get(listener) ?? [];
  if (servers.length > 0) followed.set(listener, servers);
  else followed.delete(listener);
  subscriptions ??= new SubscriptionManager();
  for (const server of servers) subscribeAll(subscriptions, server);
  const isFollowed = ({ id }: Server) => [...followed.values()].flat().some((server) => server.id === id);
  for (const server of before) if (!isFollowed(server)) subscriptions.unsubscribeFn(server);
}

function subscribeAll(manager: SubscriptionManager, server: Server): void {
  const tell = (news: News) => {
    for (const [listener, servers] of [...followed]) {
      if (servers.some(({ id }) => id === server.id)) listener(server, news);
    }
  };
  const follow = (topic: Topic, handler: PublicationCallback) => {
    if (!manager.hasSubscriptions(server, topic)) manager.subscribeFn(topic, server, handler);
  };
  follow(pubSubTopic.motion, (_, id: ItemId, motion: boolean) =>
    tell({ kind: 'camera', id, change: { motion } }),
  );
  follow(pubSubTopic.loss, (_, id: ItemId, loss: boolean) => tell({ kind: 'camera', id, change: { loss } }));
  follow(pubSubTopic.triggers, (_, { id, state }: Trigger) =>
    tell({ kind: 'trigger', id, change: { triggerState: state } }),
  );
}
