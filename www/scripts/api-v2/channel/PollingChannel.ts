/*
 * Keeps one polled topic for each key made of web service, recorder, topic and ids, and adds
 * further subscribers to it, so they cost no more requests. Subscribing finds or makes that topic,
 * which runs its own timer; unsubscribing searches for the topic that holds the subscription.
 * Closing drops them all, with the baselines they remember.
 */
import { runLate } from '../admin/administer';
import { websocketErrorCodes } from '../head/channelTypes';
import { ResponseStatus } from '../ResponseStatus';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { sessionTopicOf } from './formatTopic';
import { PolledTopic, polledTopicKeyOf, shareAnswers } from './PolledTopic';
import { type Questions, questions } from './polls';
import {
  type PublicationCallback,
  SubscribeFailure,
  type SubscribeOptions,
  Subscription,
  type SubscriptionHandler,
  type Topic,
  unknownTopicText,
} from './Subscription';
import { createUuid } from './uuid';
import type { WebsocketConfig } from './WebsocketConfig';

/** The subscriptions of a web service without a socket: it is asked for each topic again and again. */
export class PollingChannel implements SubscriptionHandler {
  readonly isLegacy = true;
  /** Each is polled by itself, so one that hangs holds up none of the others. */
  readonly #topics = new Map<string, PolledTopic>();
  /**
   * Made once for each channel: its topics share an answer for one period, while another channel
   * asks for itself.
   */
  readonly #questions: Questions = {
    listServers: shareAnswers(questions.listServers),
    listCameraStatus: shareAnswers(questions.listCameraStatus),
    listDevices: shareAnswers(questions.listDevices),
  };

  constructor(readonly service: Service | null) {}

  getConfig(callback: Callback<[config: WebsocketConfig]>): void {
    const load = () => import('./getBrokerConfig');
    runLate(callback, load, ({ getBrokerConfig }) => getBrokerConfig(this.service, callback, false));
  }

  init(callback?: ((event?: number) => void) | null): void {
    callback?.();
  }

  subscribe(
    topic: Topic | undefined,
    server: Server,
    callback: PublicationCallback,
    _options?: SubscribeOptions | null,
    ids: readonly unknown[] = [],
  ): Promise<Subscription> {
    if (!topic) {
      const { unknownTopic } = websocketErrorCodes;
      return Promise.reject(
        new SubscribeFailure(unknownTopicText(topic), unknownTopic, topic, server, callback),
      );
    }
    // The subscription carries a text made with the server at hand, but topics are found by a key
    // without the session, so subscribers with different sessions share one.
    const text = sessionTopicOf(topic, server, ids);
    const subscription = new Subscription(createUuid(), server, text, callback);
    const asked = { topic, server, ids };
    const key = polledTopicKeyOf(asked);
    const polled = this.#topics.get(key) ?? new PolledTopic(this.#questions);
    this.#topics.set(key, polled);
    polled.add(subscription, asked);
    return Promise.resolve(subscription);
  }

  unsubscribe(subscription: Subscription): Promise<Subscription> {
    // The search ends at the first topic that had the subscription. A topic left without
    // subscribers stays in the map, so whoever subscribes next continues from its baseline.
    if ([...this.#topics.values()].some((polled) => polled.remove(subscription)))
      return Promise.resolve(subscription);
    const errorText = `unsubscribe failed, no active subscriptions found for topic: ${subscription.topic}`;
    return Promise.reject(new ResponseStatus(false, errorText, websocketErrorCodes.unknownTopic));
  }

  close(): void {
    // Each topic is closed before the map is cleared, since that stops its timer and marks its
    // subscriptions inactive.
    for (const polled of this.#topics.values()) polled.close();
    this.#topics.clear();
  }
}
