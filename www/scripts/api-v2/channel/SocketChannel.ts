import { connectionEvent, protocolMessageType, websocketErrorCodes } from '../head/channelTypes';
import { config as settings } from '../head/config';
import type { ItemId } from '../ItemId';
import { log } from '../Logging';
import { getAccess } from '../permissions/rights';
import { ResponseStatus } from '../ResponseStatus';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { sessionTopicOf } from './formatTopic';
import { getBrokerConfig } from './getBrokerConfig';
import { MissedNews } from './MissedNews';
import {
  type MarshalledMessage,
  ProtocolFlags,
  ProtocolHeader,
  SubscribeMessage,
  UnsubscribeMessage,
} from './messages';
import { ReconnectingSocket } from './ReconnectingSocket';
import { type PublishedData, readPublications } from './readPublications';
import {
  deliver,
  LOST_TEXT,
  type Publication,
  type PublicationCallback,
  SubscribeFailure,
  type SubscribeOptions,
  Subscription,
  type SubscriptionHandler,
  type Topic,
  unknownTopicText,
} from './Subscription';
import { CompositeSerializer } from './serializers';
import { createUuid } from './uuid';
import { WebsocketConfig } from './WebsocketConfig';

/** A topic with a subscription, be it one that still waits for its first confirmation. */
type TopicInUse = {
  readonly topic: Topic;
  /** What fills the placeholders of the topic. */
  readonly ids: readonly unknown[];
  /** The confirmed ones, in the order of their confirmations. They go on through a lost connection. */
  readonly subscriptions: Subscription[];
  /** The newest id by which the web service knows the topic on this connection. */
  lastId?: string;
};

/** How the wait for a confirmation has ended. */
type Outcome = 'confirmed' | 'cut' | 'silence';

/**
 * A request that isn't confirmed yet. `renewal`: a subscription that an earlier connection had. `late`: a subscription
 * that its caller no longer waits for.
 */
type PendingRequest = {
  kind: 'subscribe' | 'renewal' | 'late' | 'unsubscribe';
  subscription: Subscription;
  /** Answers the caller, if any. */
  settle?: (outcome: Outcome) => void;
};

const errors = websocketErrorCodes;

/**
 * The subscriptions of a web service over its socket. Each is wanted until its caller ends it, and every new connection
 * renews it. The web service publishes once for each topic, and ends all of a topic with any of its subscriptions: so
 * only the last one is ended there.
 */
export class SocketChannel implements SubscriptionHandler {
  readonly isLegacy = false;
  readonly #serializer = new CompositeSerializer();
  /** By their texts, as are the subscriptions' own. */
  readonly #topics = new Map<string, TopicInUse>();
  readonly #requests = new Map<string, PendingRequest>();
  #socket: ReconnectingSocket | undefined;
  #missedNews = new MissedNews();

  constructor(readonly service: Service | null) {}

  getConfig(callback: Callback<[config: WebsocketConfig]>): void {
    getBrokerConfig(this.service, callback);
  }

  init(callback?: ((event?: number) => void) | null, config = new WebsocketConfig(), timeout?: number): void {
    this.#disconnect();
    const report = typeof callback === 'function' ? callback : () => {};
    let hasOpened = false;
    const listeners = {
      onOpen: () => {
        this.#renew();
        if (!hasOpened) report(connectionEvent.open);
        hasOpened = true;
      },
      onCut: () => this.#loseRequests(),
      onMessage: (data: unknown) => this.#onMessage(data),
      onTimeout: () => report(connectionEvent.timedOut),
    };
    this.#socket = new ReconnectingSocket(config.getUrl(), listeners, this.#topics.size > 0, timeout);
  }

  subscribe(
    topic: Topic | undefined,
    server: Server,
    callback: PublicationCallback,
    options?: SubscribeOptions | null,
    ids: readonly unknown[] = [],
  ): Promise<Subscription> {
    return new Promise((resolve, reject) => {
      const refuse = (errorText: string, errorCode: number) =>
        reject(new SubscribeFailure(errorText, errorCode, topic, server, callback));
      const refuseLost = () => refuse(LOST_TEXT, errors.connectionLost);
      const refuseUnsent = () =>
        refuse('Subscribe failed. Unable to send server request.', errors.sendFailed);

      if (!this.#socket) return refuse('WebSocket support is not enabled.', errors.disabled);
      if (this.#socket.state === 'reconnecting') return refuseLost();
      if (!topic) return refuse(unknownTopicText(topic), errors.unknownTopic);
      if (getAccess(server) === 'locked')
        return refuse('Subscribe failed. Server login required.', errors.loginRequired);

      const subscription = new Subscription('', server, sessionTopicOf(topic, server, ids), callback);
      const requestId = this.#send('subscribe', subscription, options?.acknowledge);
      if (!requestId) return refuseUnsent();
      if (!this.#topics.has(subscription.topic))
        this.#topics.set(subscription.topic, { topic, ids, subscriptions: [] });
      this.#await(requestId, 'subscribe', subscription, (outcome) => {
        if (outcome === 'confirmed') resolve(subscription);
        else if (outcome === 'cut') refuseLost();
        else refuseUnsent();
      });
    });
  }

  unsubscribe(subscription: Subscription, acknowledge = true): Promise<Subscription> {
    return new Promise((resolve, reject) => {
      const refuse = (reason: string, errorCode: number) =>
        reject(new ResponseStatus(false, `unsubscribe failed, ${reason}`, errorCode));
      const { topic, subscriptionId } = subscription;
      const { subscriptions = [] } = this.#topics.get(topic) ?? {};
      if (subscriptions.length === 0)
        return refuse(`no active subscriptions found for topic: ${topic}`, errors.unknownTopic);
      if (this.#socket?.state === 'reconnecting') return refuse('not connected', errors.connectionLost);
      // Its own record first: a new connection may give one's old id to another.
      const held =
        subscriptions.find((one) => one === subscription) ??
        subscriptions.find((one) => one.subscriptionId === subscriptionId);
      if (!held) return refuse(`unknown subscription ID: ${subscriptionId}`, errors.unknownSubscription);

      subscriptions.splice(subscriptions.indexOf(held), 1);
      const end = () => {
        held.isActive = subscription.isActive = false;
        resolve(subscription);
      };
      if (this.#isWanted(topic)) return end();
      this.#topics.delete(topic);
      const requestId = this.#send('unsubscribe', held, acknowledge);
      if (!requestId) return refuse('unable to send server request', errors.sendFailed);
      if (acknowledge) this.#await(requestId, 'unsubscribe', held, end);
      else end();
    });
  }

  close(): void {
    this.#disconnect();
    for (const { subscriptions } of this.#topics.values()) {
      for (const subscription of subscriptions) subscription.isActive = false;
    }
    this.#topics.clear();
  }

  #disconnect(): void {
    this.#socket?.close();
    this.#socket = undefined;
    this.#loseRequests();
  }

  /** What was under way when the connection ended is answered; it can't be confirmed any more. */
  #loseRequests(): void {
    this.#missedNews.end();
    this.#missedNews = new MissedNews();
    const lost = [...this.#requests.values()];
    this.#requests.clear();
    for (const [text, inUse] of this.#topics) {
      inUse.lastId = undefined;
      if (inUse.subscriptions.length === 0) this.#topics.delete(text);
    }
    for (const { settle } of lost) settle?.('cut');
  }

  #renew(): void {
    if (this.#topics.size > 0) log('Re-initializing currently active subscriptions');
    for (const { subscriptions } of this.#topics.values()) {
      for (const subscription of subscriptions) {
        const requestId = this.#send('subscribe', subscription, true, 'Error trying to resubscribe');
        if (requestId) this.#requests.set(requestId, { kind: 'renewal', subscription });
      }
    }
  }

  #onMessage(data: unknown): void {
    const message = this.#read(data);
    if (!message) return;
    this.#socket?.confirm();
    const { request, rid, topic } = message.header;
    const payload = message.payload as { subscriptionId?: ItemId; data?: PublishedData } | null;
    if (request === protocolMessageType.subscribed) this.#onSubscribed(rid, payload?.subscriptionId);
    if (request === protocolMessageType.publish) this.#onPublish(topic, payload?.data);
    if (request === protocolMessageType.unsubscribed) this.#onUnsubscribed(rid);
  }

  #onSubscribed(requestId: string, id: ItemId | undefined): void {
    const request = this.#requests.get(requestId);
    if (!request || request.kind === 'unsubscribe' || id === undefined) return;
    this.#requests.delete(requestId);
    const { kind, subscription, settle } = request;
    const inUse = this.#topics.get(subscription.topic);
    if (inUse && !inUse.lastId) this.#catchUp(subscription.topic, inUse); // from now on, changes are told
    if (kind === 'subscribe') inUse?.subscriptions.push(subscription);
    const hadThisId = subscription.subscriptionId === `${id}`;
    subscription.subscriptionId = `${id}`;
    if (inUse) inUse.lastId = `${id}`;
    // One that has ended during its renewal was ended under the id that it had.
    else if (!hadThisId) this.#send('unsubscribe', subscription);
    settle?.('confirmed');
  }

  /** Tells those who have a topic from an earlier connection how things are by now. */
  #catchUp(text: string, { topic, ids, subscriptions }: TopicInUse): void {
    const server = subscriptions[0]?.server;
    if (server) this.#missedNews.ask(text, { topic, server, ids }, (news) => tell(subscriptions, [news]));
  }

  #onPublish(text: string, data: PublishedData | undefined): void {
    const { topic, subscriptions = [] } = this.#topics.get(text) ?? {};
    const server = subscriptions[0]?.server;
    if (!topic || !server) return;
    const publications = readPublications(topic, data, server);
    this.#missedNews.note(text, topic, publications);
    tell(subscriptions, publications);
  }

  #onUnsubscribed(requestId: string): void {
    const request = this.#requests.get(requestId);
    if (request?.kind !== 'unsubscribe') return;
    this.#requests.delete(requestId);
    request.settle?.('confirmed');
  }

  /** Keeps a request until it is confirmed, the connection ends, or nobody can wait any longer. */
  #await(
    requestId: string,
    kind: 'subscribe' | 'unsubscribe',
    subscription: Subscription,
    answer: (outcome: Outcome) => void,
  ): void {
    const timer = setTimeout(() => {
      this.#requests.delete(requestId);
      if (kind === 'subscribe') this.#requests.set(requestId, { kind: 'late', subscription });
      this.#leaveUnwanted(subscription.topic);
      answer('silence');
    }, settings.requestTimeout);
    const settle = (outcome: Outcome) => {
      clearTimeout(timer);
      answer(outcome);
    };
    this.#requests.set(requestId, { kind, subscription, settle });
  }

  /** Ends a topic that was only kept for a subscription which didn't come about. */
  #leaveUnwanted(text: string): void {
    const { lastId } = this.#topics.get(text) ?? {};
    if (this.#isWanted(text)) return;
    this.#topics.delete(text);
    if (lastId) this.#send('unsubscribe', new Subscription(lastId, null, text));
  }

  #isWanted(text: string): boolean {
    if (this.#topics.get(text)?.subscriptions.length) return true;
    return [...this.#requests.values()].some(
      ({ kind, subscription }) => kind === 'subscribe' && subscription.topic === text,
    );
  }

  /** Gives the id of the request, or nothing where it couldn't leave. A subscription that has an id asks for it again. */
  #send(
    kind: 'subscribe' | 'unsubscribe',
    { topic, subscriptionId }: Subscription,
    acknowledge = false,
    failure = `${kind} failed`,
  ): string | undefined {
    const requestId = createUuid();
    const flags = new ProtocolFlags(acknowledge, this.#serializer.isBinary);
    const header = new ProtocolHeader(requestId, topic, undefined, flags);
    const Message = kind === 'subscribe' ? SubscribeMessage : UnsubscribeMessage;
    try {
      if (!this.#socket) return undefined;
      this.#socket.send(this.#serializer.serialize(new Message(header, subscriptionId).marshal()));
      return requestId;
    } catch (error) {
      log(`${failure}: ${error instanceof Error ? error.message : error}`);
      return undefined;
    }
  }

  #read(data: unknown): MarshalledMessage | undefined {
    try {
      if (!(data instanceof ArrayBuffer)) throw new TypeError('a frame was expected');
      return this.#serializer.unserialize(data);
    } catch (error) {
      // The error's message may quote what has come.
      log('A message of the subscription channel could not be read.', error instanceof Error && error.name);
      return undefined;
    }
  }
}

/** @param subscriptions of one topic; a subscriber may end any of them */
function tell(subscriptions: readonly Subscription[], publications: readonly Publication[]): void {
  for (const subscription of [...subscriptions]) {
    for (const publication of publications) {
      if (subscriptions.includes(subscription)) deliver(subscription, publication);
    }
  }
}
