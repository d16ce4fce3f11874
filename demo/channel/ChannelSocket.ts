import { randomUUID } from 'node:crypto';
import { isEqual } from 'es-toolkit';
import type { WebSocket } from 'ws';
import { protocolMessageType, protoFlags } from '../../www/scripts/api-v2/head/channelTypes';
import { Refusal } from '../Refusal';
import type { Site } from '../Site';
import type { BrokerBehaviour, BrokerSocket } from '../steering';
import { findVisitor, type Visitor } from '../visitors';
import { type ChannelFrame, readFrame, writeFrame } from './frames';
import { publishH264, publishJpeg } from './publishVideo';
import { type Ask, topics } from './topics';

/** Milliseconds between two looks at what the topics tell. */
const LOOK_INTERVAL = 200;

/** A topic's text, taken apart: `videoJPEG.771.0x2a`. */
function parseTopic(text: string): { name: string; id: string; s: string } {
  const [name = '', ...rest] = text.split('.');
  return { name, id: rest.length > 1 ? (rest[0] ?? '') : '', s: rest.at(-1) ?? '' };
}

/** One client of the subscription channel, and what it has subscribed to. */
export class ChannelSocket {
  /** What tests read of it. */
  readonly record: BrokerSocket = { openedAt: Date.now(), subscriptions: [] };
  /** The topics that the socket has, and what ends the publications of each. */
  readonly #open = new Map<string, () => void>();
  #held: Buffer[] = [];

  /** @param ask asks the web service under a session */
  constructor(
    private readonly socket: WebSocket,
    private readonly site: Site,
    private readonly behaviour: BrokerBehaviour,
    private readonly ask: (s: string) => Ask,
  ) {
    socket.on('error', () => socket.terminate());
    socket.on('message', (message: Buffer) => this.#receive(message));
    socket.once('close', () => {
      this.record.closedAt = Date.now();
      for (const stop of this.#open.values()) stop();
      this.#open.clear();
    });
  }

  /** Sends the confirmations that were held back. */
  release(): void {
    for (const frame of this.#held) this.send(frame);
    this.#held = [];
  }

  send(message: Buffer | string): void {
    if (this.record.closedAt === undefined) this.socket.send(message);
  }

  close(): void {
    this.socket.close();
  }

  /** Publishes on every session of a topic that the socket has, such as "motion" or "videoJPEG.771". */
  publish(topic: string, args: readonly unknown[], blob?: Buffer): void {
    for (const text of this.#open.keys()) {
      if (text.slice(0, text.lastIndexOf('.')) === topic) this.#publishOn(text, args, blob);
    }
  }

  #publishOn(topic: string, args: readonly unknown[], blob?: Buffer): void {
    const { publish: type } = protocolMessageType;
    this.send(
      writeFrame({
        type,
        flags: protoFlags.binaryBitmask,
        id: '0'.repeat(32),
        topic,
        data: { data: { args } },
        blob,
      }),
    );
  }

  #receive(message: Buffer): void {
    try {
      const frame = readFrame(message);
      if (frame.type === protocolMessageType.subscribe) this.#subscribe(frame);
      if (frame.type === protocolMessageType.unsubscribe) this.#unsubscribe(frame);
    } catch (error) {
      if (error instanceof Refusal) return; // a camera without video: nothing is published
      console.error('A frame of the subscription channel could not be answered:', error);
      this.socket.terminate();
    }
  }

  #subscribe({ id, topic, data }: ChannelFrame): void {
    const { options } = data as { options: { requestedSID?: string } };
    const { s } = parseTopic(topic);
    const visitor = findVisitor(this.site, s);
    if (!visitor) return;
    const { subscriptions } = this.record;
    const asked = this.behaviour.givesOtherIds ? undefined : options.requestedSID;
    const subscription = { id: asked ?? randomUUID(), topic };
    subscriptions.push(subscription);
    this.#confirm(protocolMessageType.subscribed, id, topic, { subscriptionId: subscription.id });
    if (!this.#open.has(topic)) this.#open.set(topic, this.#follow(topic, visitor));
  }

  /** With any of its subscriptions, the whole topic ends. */
  #unsubscribe({ id, topic, data }: ChannelFrame): void {
    const { subscriptionId } = data as { subscriptionId: string };
    const { subscriptions } = this.record;
    if (subscriptions.some((one) => one.id === subscriptionId && one.topic === topic)) {
      this.record.subscriptions = subscriptions.filter((one) => one.topic !== topic);
      this.#open.get(topic)?.();
      this.#open.delete(topic);
    }
    this.#confirm(protocolMessageType.unsubscribed, id, topic, {});
  }

  #confirm(type: number, id: string, topic: string, data: object): void {
    const frame = writeFrame({ type, flags: protoFlags.binaryBitmask, id, topic, data });
    if (this.behaviour.holdsConfirmations) this.#held.push(frame);
    else this.send(frame);
  }

  /** Publishes what a topic tells, until the returned function is called. */
  #follow(topic: string, visitor: Visitor): () => void {
    const { name, id } = parseTopic(topic);
    const publish = (args: readonly unknown[], blob?: Buffer) => this.#publishOn(topic, args, blob);
    if (name === 'videoJPEG') return publishJpeg(this.site, visitor, id, publish);
    if (name === 'videoH264') return publishH264(this.site, visitor, id, publish);
    return this.#watch(name, id, visitor, publish);
  }

  /** Publishes whatever differs from the last look. */
  #watch(
    name: string,
    id: string,
    { recorder, s }: Visitor,
    publish: (args: readonly unknown[]) => void,
  ): () => void {
    const tell = Object.entries(topics).find(([known]) => known === name)?.[1];
    if (!tell) return () => {};
    const ask = this.ask(s);
    let isWatching = true;
    let told: Awaited<ReturnType<typeof tell>> | undefined;
    const look = async () => {
      const now = await tell(ask, recorder, id).catch(() => undefined); // the session has ended
      if (!isWatching) return;
      for (const [about, args] of Object.entries(now ?? {}))
        if (told && !isEqual(told[about], args)) publish(args);
      told = now ?? told;
      setTimeout(look, LOOK_INTERVAL);
    };
    void look();
    return () => {
      isWatching = false;
    };
  }
}
