import { runLate } from '../admin/administer';
import type { SecurityIntegrationsDevice } from '../events';
import { pubSubTopic, websocketErrorCodes } from '../head/channelTypes';
import { ResponseStatus } from '../ResponseStatus';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { formatTopic, sessionTopicOf } from './formatTopic';
import { askForList, logFailedPoll, polls } from './polls';
import {
  deliver,
  type Publication,
  type PublicationCallback,
  SubscribeFailure,
  type SubscribeOptions,
  Subscription,
  type SubscriptionHandler,
  type Topic,
  unknownTopicText,
} from './Subscription';
import { topicNameOf } from './topicTable';
import { createUuid } from './uuid';
import type { WebsocketConfig } from './WebsocketConfig';

/** Milliseconds between the end of a cycle and the next one. */
const POLL_PERIOD = 3000;

type Entry = { subscription: Subscription; server: Server; topic: Topic; ids: readonly unknown[] };

type Loop = { is: 'stopped' } | { is: 'waiting'; timer: ReturnType<typeof setTimeout> } | { is: 'polling' };

/** What one cycle has heard, for those who come later in it. */
type Cycle = { publications: Map<string, Publication[]>; servers: Map<Service, Promise<readonly Server[]>> };

/** The subscriptions of a web service without a socket: it is asked for each topic again and again. */
export class PollingChannel implements SubscriptionHandler {
  readonly isLegacy = true;
  /** In the order of subscribing. A walk through a set neither skips nor misses what changes meanwhile. */
  readonly #entries = new Set<Entry>();
  /** By topic and recorder. */
  readonly #baselines = new Map<string, ReadonlyMap<string, string>>();
  /** By recorder, while its topic of security devices has a subscription. */
  readonly #devices = new Map<string, readonly SecurityIntegrationsDevice[]>();
  #loop: Loop = { is: 'stopped' };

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
    this.#entries.add({ subscription, server, topic, ids });
    if (this.#loop.is === 'stopped') this.#wait();
    return Promise.resolve(subscription);
  }

  unsubscribe(subscription: Subscription): Promise<Subscription> {
    const entry = [...this.#entries].find((one) => one.subscription === subscription);
    if (!entry) {
      const errorText = `unsubscribe failed, no active subscriptions found for topic: ${subscription.topic}`;
      return Promise.reject(new ResponseStatus(false, errorText, websocketErrorCodes.unknownTopic));
    }
    this.#entries.delete(entry);
    if (!this.#wantsDevicesOf(entry.server)) this.#devices.delete(recorderOf(entry.server));
    if (this.#entries.size === 0 && this.#loop.is === 'waiting') this.#stop();
    return Promise.resolve(subscription);
  }

  close(): void {
    for (const { subscription } of this.#entries) subscription.isActive = false;
    this.#entries.clear();
    this.#baselines.clear();
    this.#devices.clear();
    this.#stop();
  }

  #stop(): void {
    if (this.#loop.is === 'waiting') clearTimeout(this.#loop.timer);
    this.#loop = { is: 'stopped' };
  }

  #wait(): void {
    this.#loop = { is: 'waiting', timer: setTimeout(() => void this.#poll(), POLL_PERIOD) };
  }

  async #poll(): Promise<void> {
    const loop: Loop = { is: 'polling' };
    this.#loop = loop;
    const cycle: Cycle = { publications: new Map(), servers: new Map() };
    for (const entry of this.#entries) {
      await this.#pollEntry(entry, cycle);
      if (this.#loop !== loop) return; // closed, and perhaps in use again
    }
    if (this.#entries.size > 0) this.#wait();
    else this.#stop();
  }

  async #pollEntry(entry: Entry, { publications, servers }: Cycle): Promise<void> {
    const { subscription, server, topic, ids } = entry;
    const rawTopic = topic.rawTopicStr;
    const poll = polls[topicNameOf(topic)];
    if (!poll) return;
    const hear = (publication: Publication) => {
      if (this.#entries.has(entry)) deliver(subscription, publication);
    };
    const recorder = recorderOf(server);
    const key = `${formatTopic(topic, ids)} ${recorder}`;
    const earlier = publications.get(key);
    if (earlier) {
      for (const publication of earlier) hear(publication);
      return;
    }
    const heard: Publication[] = [];
    publications.set(key, heard);
    const baselineKey = `${rawTopic} ${recorder}`;
    const polled = {
      rawTopic,
      server,
      ids,
      baseline: this.#baselines.get(baselineKey),
      setBaseline: (baseline: ReadonlyMap<string, string>) => void this.#baselines.set(baselineKey, baseline),
      listServers: () => {
        const { service } = server;
        const listed = servers.get(service) ?? askForList<Server>((callback) => service.getServers(callback));
        servers.set(service, listed);
        return listed;
      },
      knownDevices: this.#devices.get(recorder),
      setKnownDevices: (devices: readonly SecurityIntegrationsDevice[]) => {
        if (this.#wantsDevicesOf(server)) this.#devices.set(recorder, devices);
      },
    };
    try {
      await poll(polled, (...publication) => {
        heard.push(publication);
        hear(publication);
      });
    } catch {
      logFailedPoll(rawTopic);
    }
  }

  #wantsDevicesOf(recorder: Server): boolean {
    const { rawTopicStr } = pubSubTopic.securityIntegrationDevices;
    return [...this.#entries].some(
      ({ topic, server }) => topic.rawTopicStr === rawTopicStr && recorderOf(server) === recorderOf(recorder),
    );
  }
}

/** Names a recorder, whatever its session: the ids of two web services may be the same. */
const recorderOf = ({ service, id }: Server): string => `${service.url()} ${id}`;
