import { sessionTopicOf } from '../../api-v2/channel/formatTopic';
import {
  type PublicationCallback,
  type SubscribeFailure,
  Subscription,
  type Topic,
} from '../../api-v2/channel/Subscription';
import { websocketErrorCodes } from '../../api-v2/head/channelTypes';
import type { Server } from '../../api-v2/Server';
import { subscribe } from '../core/bus';
import { Logger } from '../core/log';
import { _ } from '../core/texts';
import { showAlert } from '../kit/modal/showAlert';
import { findServerFromId } from '../state/queries';
import { endSubscription } from './endSubscription';

const logger = Logger.getLogger('Subscriptions');

/** Milliseconds until a subscription that didn't get through is sent again. */
const RETRY_DELAY = 3000;

/** What the component wants to hear of. Until the web service has confirmed it, the subscription has no id. */
type Interest = {
  readonly topic: Topic;
  readonly server: Server;
  readonly ids: readonly unknown[];
  callback: PublicationCallback;
  subscription: Subscription;
};

/** Follows live changes of systems for the component that owns it. */
export class SubscriptionManager {
  /** By the ids of systems, and then by topic and session. */
  readonly #interests = new Map<string, Map<string, Interest>>();
  /** Whether the user knows that no subscription gets through. */
  #isFailing = false;

  /** @param ending when the component goes */
  constructor(ending?: AbortSignal) {
    subscribe('serverLoggedOut', ({ server }) => this.unsubscribeFn(server), ending);
    subscribe(
      'serverListRenewed',
      (gone) => {
        for (const { server } of gone) this.unsubscribeFn(server);
      },
      ending,
    );
    subscribe(
      'serverLoaded',
      (id, isLoaded) => {
        const server = isLoaded ? undefined : findServerFromId(id);
        if (server) this.unsubscribeFn(server);
      },
      ending,
    );
  }

  /** What the web service has confirmed: by the ids of systems, and then by topic and session. */
  get subscriptions(): Record<string, Record<string, Subscription>> {
    const confirmed = [...this.#interests].map(([id, interests]) => {
      const held = [...interests].filter(([, { subscription }]) => subscription.subscriptionId);
      return [id, Object.fromEntries(held.map(([key, { subscription }]) => [key, subscription]))] as const;
    });
    return Object.fromEntries(confirmed);
  }

  /** @param ids fill the placeholders of the topic */
  subscribeFn(
    topic: Topic,
    server: Server,
    callback: PublicationCallback,
    ids: readonly unknown[] = [],
  ): void {
    const key = sessionTopicOf(topic, server, ids);
    const interests = this.#interests.get(server.id) ?? new Map<string, Interest>();
    this.#interests.set(server.id, interests);
    const known = interests.get(key);
    if (known) {
      const { subscriptionId } = known.subscription;
      logger.info('SubscriptionManager overwriting existing subscription', subscriptionId, topic.rawTopicStr);
      known.callback = callback;
      return;
    }
    const interest = { topic, server, ids, callback, subscription: new Subscription('', server, key) };
    interests.set(key, interest);
    void this.#send(interest);
  }

  /** Ends all that is subscribed of a system. */
  unsubscribeFn({ id }: Server): void {
    const interests = this.#interests.get(id)?.values() ?? [];
    this.#interests.delete(id);
    for (const { subscription } of interests)
      if (subscription.subscriptionId) void endSubscription(subscription);
  }

  /** @param topic without one, any subscription counts; also as the text under which the channel files it */
  hasSubscriptions(server: Server, topic?: Topic | string): boolean {
    const interests = this.#interests.get(server.id);
    if (!topic) return interests !== undefined;
    return interests?.has(typeof topic === 'string' ? topic : sessionTopicOf(topic, server)) === true;
  }

  async #send(interest: Interest): Promise<void> {
    const { topic, server, ids } = interest;
    const hear: PublicationCallback = (...publication) => interest.callback(...publication);
    try {
      const subscription = await server.service.websocket.subscribe(
        topic,
        server,
        hear,
        { acknowledge: true },
        ids,
      );
      this.#isFailing = false;
      if (this.#isWanted(interest)) interest.subscription = subscription;
      else void endSubscription(subscription);
    } catch (failure) {
      if (this.#isWanted(interest)) this.#onFailure(interest, failure);
    }
  }

  #onFailure(interest: Interest, failure: unknown): void {
    const { connectionLost, sendFailed } = websocketErrorCodes;
    // The socket may be the host page's own, and of another copy of the client library, whose classes are others.
    const { errorCode } = Object(failure) as Partial<SubscribeFailure>;
    const isPassing = errorCode === connectionLost || errorCode === sendFailed;
    if (isPassing && !this.#isFailing) {
      this.#isFailing = true;
      showAlert(_('Unable to establish connection with the websocket server. Reconnecting..'));
    }
    if (!isPassing) {
      this.#forget(interest);
      return;
    }
    setTimeout(() => {
      if (this.#isWanted(interest)) void this.#send(interest);
    }, RETRY_DELAY);
  }

  #isWanted(interest: Interest): boolean {
    const { server, subscription } = interest;
    return this.#interests.get(server.id)?.get(subscription.topic) === interest;
  }

  #forget({ server, subscription }: Interest): void {
    const interests = this.#interests.get(server.id);
    interests?.delete(subscription.topic);
    if (interests?.size === 0) this.#interests.delete(server.id);
  }
}
