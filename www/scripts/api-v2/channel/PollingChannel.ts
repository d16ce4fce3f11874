import { runLate } from '../admin/administer';
import { websocketErrorCodes } from '../head/channelTypes';
import { ResponseStatus } from '../ResponseStatus';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { sessionTopicOf } from './formatTopic';
import { POLL_PERIOD, PolledRecorder } from './PolledRecorder';
import { askForList } from './polls';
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
  readonly #recorders = new Map<string, PolledRecorder>();
  /** What each web service has listed last. */
  readonly #lists = new Map<Service, { askedAt: number; servers: Promise<readonly Server[]> }>();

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
    const text = sessionTopicOf(topic, server, ids);
    const subscription = new Subscription(createUuid(), server, text, callback);
    const key = recorderOf(server);
    const recorder = this.#recorders.get(key) ?? new PolledRecorder((service) => this.#listServers(service));
    this.#recorders.set(key, recorder);
    recorder.add({ subscription, server, topic, ids });
    return Promise.resolve(subscription);
  }

  unsubscribe(subscription: Subscription): Promise<Subscription> {
    if ([...this.#recorders.values()].some((recorder) => recorder.remove(subscription)))
      return Promise.resolve(subscription);
    const errorText = `unsubscribe failed, no active subscriptions found for topic: ${subscription.topic}`;
    return Promise.reject(new ResponseStatus(false, errorText, websocketErrorCodes.unknownTopic));
  }

  close(): void {
    for (const recorder of this.#recorders.values()) recorder.close();
    this.#recorders.clear();
  }

  /** One answer serves all recorders that need it within a period. */
  #listServers(service: Service): Promise<readonly Server[]> {
    const known = this.#lists.get(service);
    const askedAt = performance.now();
    if (known && askedAt - known.askedAt < POLL_PERIOD) return known.servers;
    const servers = askForList<Server>((callback) => service.getServers(callback));
    this.#lists.set(service, { askedAt, servers });
    return servers;
  }
}

/** Names a recorder, whatever its session: the ids of two web services may be the same. */
const recorderOf = ({ service, id }: Server): string => `${service.url()} ${id}`;
