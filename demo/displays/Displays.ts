import { randomUUID } from 'node:crypto';
import { VideoPushStatuses } from '../../www/scripts/api-v2/head/mediaTypes';
import type { Display, PushedEvent } from '../steering';

/** Milliseconds after which a display that hasn't asked for messages is listed no longer. */
const PRESENCE = 90_000;

/** Milliseconds in which a display has to fetch a message. */
const MESSAGE_LIFE = 15_000;

/** Milliseconds for which a sender can ask what has become of it. */
const MEMORY = 5 * 60_000;

type Message = {
  id: string;
  guid: string;
  event: PushedEvent;
  sentAt: number;
  status: string;
  recorders: number[];
};

type Registration = { name: string; capabilities: number[]; maxPanels: number };

/** The clients that show what others push to them, and what is on its way there. */
export class Displays {
  readonly #displays = new Map<string, Display>();
  readonly #messages = new Map<string, Message>();
  /** Those without a client, by GUID, with the milliseconds after which they fetch a message. */
  readonly #standIns = new Map<string, number>();
  #lastId = 0;

  /** Adds a display that is always there. It fetches its messages after some milliseconds, or never. */
  addStandIn(
    display: Registration,
    recorders: readonly number[],
    fetchesAfter = Number.POSITIVE_INFINITY,
  ): void {
    const { guid } = this.register(null, recorders, display);
    this.#standIns.set(guid, fetchesAfter);
  }

  /** A request names only some of the recorders on which a client is a display. */
  register(
    guid: string | null,
    recorders: readonly number[],
    { name, capabilities, maxPanels }: Registration,
  ): Display {
    const known = this.#displays.get(guid ?? '');
    const display: Display = known ?? {
      guid: guid ?? randomUUID(),
      id: `T${++this.#lastId}`, // not even a restart gives one to somebody else
      maxPanels,
      names: {},
      capabilities: {},
      seenAt: Date.now(),
    };
    display.maxPanels = maxPanels;
    display.seenAt = Date.now();
    for (const recorder of recorders) {
      display.names[recorder] = name;
      display.capabilities[recorder] = capabilities;
    }
    this.#displays.set(display.guid, display);
    return display;
  }

  find(guid: string): Display | undefined {
    return this.#displays.get(guid);
  }

  list(): Display[] {
    return [...this.#displays.values()];
  }

  /** Those that a client can choose among. */
  present(): Display[] {
    return this.list().filter(
      ({ guid, seenAt }) => this.#standIns.has(guid) || Date.now() - seenAt < PRESENCE,
    );
  }

  send(target: Display, event: PushedEvent, recorders: number[]): string {
    const [id, sentAt] = [randomUUID(), Date.now()];
    for (const [key, old] of this.#messages) {
      if (sentAt - old.sentAt > MEMORY) this.#messages.delete(key);
    }
    const status = VideoPushStatuses.pending;
    this.#messages.set(id, { id, guid: target.guid, event, sentAt, status, recorders });
    const fetchesAfter = this.#standIns.get(target.guid) ?? Number.POSITIVE_INFINITY;
    if (fetchesAfter < MESSAGE_LIFE) setTimeout(() => this.fetch(target), fetchesAfter).unref();
    return id;
  }

  /** Hands out what waits for a display, each message once. */
  fetch(display: Display): PushedEvent[] {
    display.seenAt = Date.now();
    const waiting = [...this.#messages.values()].filter(
      ({ guid, status, sentAt }) =>
        guid === display.guid && status === VideoPushStatuses.pending && Date.now() - sentAt < MESSAGE_LIFE,
    );
    for (const message of waiting) message.status = VideoPushStatuses.sent;
    return waiting.map(({ event }) => event);
  }

  findMessage(id: string): Readonly<Message> | undefined {
    return this.#messages.get(id);
  }

  forgetAll(): void {
    this.#displays.clear();
    this.#standIns.clear();
    this.#messages.clear();
  }
}
