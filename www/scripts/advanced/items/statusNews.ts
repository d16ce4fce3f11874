/*
 * Passes on what systems report of motion, video loss and soft triggers to the listeners that
 * asked for it. `followNews` records what each listener wants and keeps one subscription per
 * system and topic, however many listeners share it. When a message comes, `tell` looks up who
 * wants it at that moment, so listeners can come and go without a new subscription.
 */
import type { PublicationCallback, Topic } from '../../api-v2/channel/Subscription';
import type { Trigger } from '../../api-v2/events/Trigger';
import { pubSubTopic } from '../../api-v2/head/channelTypes';
import type { ItemId } from '../../api-v2/ItemId';
import type { Server } from '../../api-v2/Server';
import { SubscriptionManager } from '../systems/SubscriptionManager';
import { mergeTrigger } from '../systems/systemLists';

/** What a system tells by itself of one of its cameras or soft triggers. */
export type News =
  | { readonly kind: 'camera'; readonly id: ItemId; readonly change: { motion: boolean } | { loss: boolean } }
  | { readonly kind: 'trigger'; readonly id: ItemId; readonly change: { triggerState: number } };

type Listener = (server: Server, news: News) => void;

/** Of what a listener wants to hear. */
export type Followed = { readonly server: Server; readonly kind: News['kind'] };

/**
 * The function itself is the key: to change or end what it follows, a listener has to pass the
 * same function again.
 */
const followed = new Map<Listener, readonly Followed[]>();
/**
 * Unsubscribing names only a server, so each kind has its own manager; cameras can be dropped
 * while triggers go on.
 */
let managers: Readonly<Record<News['kind'], SubscriptionManager>> | undefined;

/** Has a listener hear the news of these, and of no others any more. Each is subscribed once for all listeners. */
export function followNews(listener: Listener, wanted: readonly Followed[]): void {
  const before = followed.get(listener) ?? [];
  if (wanted.length > 0) followed.set(listener, wanted);
  else followed.delete(listener);
  managers ??= { camera: new SubscriptionManager(), trigger: new SubscriptionManager() };
  for (const { server, kind } of wanted) subscribeAll[kind](managers[kind], server);
  // The new wishes of this listener are among these. If it followed cameras of systems 1 and 2 and
  // now wants only 2, system 1 is dropped, unless another listener wants it.
  const others = [...followed.values()].flat();
  for (const old of before) {
    if (!others.some((other) => isSame(old, other))) managers[old.kind].unsubscribeFn(old.server);
  }
}

const isSame = (one: Followed, other: Followed): boolean =>
  one.kind === other.kind && one.server.id === other.server.id;

function tell(server: Server, news: News): void {
  // A copy, since a listener may call `followNews` while it is told, which changes the map.
  for (const [listener, wanted] of [...followed]) {
    if (wanted.some((one) => isSame(one, { server, kind: news.kind }))) listener(server, news);
  }
}

function follow(manager: SubscriptionManager, topic: Topic, server: Server, handler: PublicationCallback) {
  if (!manager.hasSubscriptions(server, topic)) manager.subscribeFn(topic, server, handler);
}

const subscribeAll: Readonly<Record<News['kind'], (manager: SubscriptionManager, server: Server) => void>> = {
  // Motion and loss come apart, so each change has just one of the two fields, and a listener has
  // to keep the other.
  camera(manager, server) {
    follow(manager, pubSubTopic.motion, server, (_, id: ItemId, motion: boolean) =>
      tell(server, { kind: 'camera', id, change: { motion } }),
    );
    follow(manager, pubSubTopic.loss, server, (_, id: ItemId, loss: boolean) =>
      tell(server, { kind: 'camera', id, change: { loss } }),
    );
  },
  trigger(manager, server) {
    follow(manager, pubSubTopic.triggers, server, (_, changed: Trigger) => {
      // Merged first, so that this is done by the time listeners hear of it.
      mergeTrigger(server, changed);
      tell(server, { kind: 'trigger', id: changed.id, change: { triggerState: changed.state } });
    });
  },
};
