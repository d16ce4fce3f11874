import type { SecurityIntegrationsDevice } from '../events';
import { pubSubTopic } from '../head/channelTypes';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { formatTopic } from './formatTopic';
import { type RecorderTopic, runPoll } from './runPoll';
import { deliver, type Publication, type Subscription } from './Subscription';

/** Milliseconds between the end of a cycle and the next one. */
export const POLL_PERIOD = 3000;

type Entry = RecorderTopic & { readonly subscription: Subscription };

type Loop = { is: 'stopped' } | { is: 'waiting'; timer: ReturnType<typeof setTimeout> } | { is: 'polling' };

/** A recorder that is asked again and again for each topic that somebody subscribes to, one after the other. */
export class PolledRecorder {
  /** In the order of subscribing. A walk through a set neither skips nor misses what changes meanwhile. */
  readonly #entries = new Set<Entry>();
  /** By topic. They outlive the subscriptions. */
  readonly #baselines = new Map<string, ReadonlyMap<string, string>>();
  /** There while the topic of security devices has a subscription. */
  #devices: readonly SecurityIntegrationsDevice[] | undefined;
  #loop: Loop = { is: 'stopped' };

  constructor(private readonly listServers: (service: Service) => Promise<readonly Server[]>) {}

  add(entry: Entry): void {
    this.#entries.add(entry);
    if (this.#loop.is === 'stopped') this.#wait();
  }

  /** @returns whether the recorder had this subscription */
  remove(subscription: Subscription): boolean {
    const entry = [...this.#entries].find((one) => one.subscription === subscription);
    if (!entry) return false;
    this.#entries.delete(entry);
    if (!this.#followsDevices()) this.#devices = undefined;
    if (this.#entries.size === 0) this.#stopWaiting();
    return true;
  }

  close(): void {
    for (const { subscription } of this.#entries) subscription.isActive = false;
    this.#entries.clear();
    this.#stopWaiting();
  }

  #wait(): void {
    this.#loop = { is: 'waiting', timer: setTimeout(() => void this.#poll(), POLL_PERIOD) };
  }

  #stopWaiting(): void {
    if (this.#loop.is !== 'waiting') return; // a cycle that finds nothing left stops by itself
    clearTimeout(this.#loop.timer);
    this.#loop = { is: 'stopped' };
  }

  async #poll(): Promise<void> {
    this.#loop = { is: 'polling' };
    const heard = new Map<string, Publication[]>();
    for (const entry of this.#entries) await this.#pollEntry(entry, heard);
    if (this.#entries.size > 0) this.#wait();
    else this.#loop = { is: 'stopped' };
  }

  /** @param heard what this cycle has heard of each topic, for those who come later in it */
  async #pollEntry(entry: Entry, heard: Map<string, Publication[]>): Promise<void> {
    const { subscription, server, topic, ids } = entry;
    const hear = (publication: Publication) => {
      if (this.#entries.has(entry)) deliver(subscription, publication);
    };
    const key = formatTopic(topic, ids);
    const earlier = heard.get(key);
    if (earlier) {
      for (const publication of earlier) hear(publication);
      return;
    }
    const publications: Publication[] = [];
    heard.set(key, publications);
    const memory = {
      baseline: this.#baselines.get(topic.rawTopicStr),
      setBaseline: (baseline: ReadonlyMap<string, string>) =>
        void this.#baselines.set(topic.rawTopicStr, baseline),
      listServers: () => this.listServers(server.service),
      knownDevices: this.#devices,
      setKnownDevices: (devices: readonly SecurityIntegrationsDevice[]) => {
        if (this.#followsDevices()) this.#devices = devices;
      },
    };
    await runPoll(entry, memory, (publication) => {
      publications.push(publication);
      hear(publication);
    });
  }

  #followsDevices(): boolean {
    const { rawTopicStr } = pubSubTopic.securityIntegrationDevices;
    return [...this.#entries].some(({ topic }) => topic.rawTopicStr === rawTopicStr);
  }
}
