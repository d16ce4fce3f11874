import { steadyNow } from '@brinmoor/chain/steadyNow';
import { Trigger } from '../../api-v2/events/Trigger';
import { triggerState } from '../../api-v2/head/states';
import type { Server } from '../../api-v2/Server';
import {
  type Status,
  StatusCameraItem,
  StatusMapItem,
  StatusTriggerItem,
} from '../../api-v2/server/statusRecords';
import { Camera } from '../../api-v2/video/Camera';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { subscribe } from '../core/bus';
import { getSystem } from '../state/queries';
import { ask } from '../systems/ask';
import { checkSession } from '../systems/keepAlive';
import { noteVideo, releaseVideo } from './hasVideo';
import { keyIn, keyOf } from './keyOf';
import { type Followed, followNews, type News } from './statusNews';

export type WatchedItem = Camera | RecorderMap | Trigger;
export type ItemStatus = StatusCameraItem | StatusMapItem | StatusTriggerItem;

export type StatusWatchOptions = {
  /** What is to be watched at the moment: nothing while nobody can see it. */
  getItems: () => readonly WatchedItem[];
  /** Comes with the first status of each item, and with every change. Its `instance` is the very item. */
  onStatus: (status: ItemStatus) => void;
  /** What a system has told last is old by now: nobody knows how its items are. */
  onUnknown: (server: Server) => void;
};

type Facts = { readonly motion: boolean; readonly loss: boolean; readonly triggerState: number };

/** What an answer has told of an item, and when that was asked for. */
type Known = Facts & { readonly askedAt: number };

/** What has been heard of each item since it was asked for, by its key. Whatever left meanwhile isn't among them any more. */
type Asked = Map<string, Partial<Facts>>;

/** What one system is being asked, if anything. Its last answer tells how things were when that was asked for, at `knownAt`. */
type Question = { asked?: Asked | undefined; knownAt: number; isOld: boolean };

/** Milliseconds until the systems are asked again, since their own news lack whatever was so before the first of them. */
const PERIOD = 6000;
/** Milliseconds for which an answer counts, whatever has kept the next ones away: silence, refusals or the sleep of the device. */
const LIFETIME = 2 * PERIOD;

/** Knows how a set of items is: asks their systems, hears of motion, loss and soft triggers, and asks again now and then. */
export class StatusWatch {
  /** By the keys of cameras, maps and soft triggers. */
  readonly #known = new Map<string, Known>();
  /** What was last told of each item; nothing where nobody knows any more. */
  readonly #told = new Map<WatchedItem, Facts | undefined>();
  /** By the ids of systems. */
  readonly #questions = new Map<string, Question>();
  #timer: ReturnType<typeof setTimeout> | undefined;
  readonly #hear = (server: Server, news: News) => this.#onNews(server, news);

  constructor(
    readonly options: StatusWatchOptions,
    readonly signal?: AbortSignal,
  ) {
    // Another session has subscriptions of its own.
    subscribe('serverLoaded', (_id, isLoaded) => isLoaded && this.refresh(), signal);
    document.addEventListener('visibilitychange', () => this.refresh(), { signal });
    signal?.addEventListener('abort', () => this.#end());
  }

  /** Asks anew, once for all changes of one task: the items are others, or can be seen again. */
  refresh(): void {
    this.#plan(0);
  }

  /** The last known status of an item. */
  statusOf(item: WatchedItem): ItemStatus | undefined {
    const facts = this.#known.get(keyOf(sourceOf(item)));
    return facts && describe(item, facts);
  }

  #plan(delay: number): void {
    clearTimeout(this.#timer);
    if (!this.signal?.aborted) this.#timer = setTimeout(() => this.#askAll(), delay);
  }

  #end(): void {
    clearTimeout(this.#timer);
    this.#forgetAllBut([]);
    followNews(this.#hear, []);
  }

  #askAll(): void {
    const items = document.hidden ? [] : this.options.getItems();
    const systems = new Map<string, { server: Server; items: WatchedItem[] }>();
    for (const item of new Set(items.map(sourceOf))) {
      const { server } = item;
      if (!server) continue;
      const system = systems.get(server.id) ?? { server, items: [] };
      system.items.push(item);
      systems.set(server.id, system);
    }
    this.#forgetAllBut(items);
    // Whoever is asked nothing owes no answer.
    for (const [id, { asked }] of this.#questions) if (!asked && !systems.has(id)) this.#questions.delete(id);
    followNews(this.#hear, [...systems.values()].flatMap(listNews));
    for (const system of systems.values()) void this.#ask(system.server, system.items);
    if (systems.size > 0) this.#plan(PERIOD);
  }

  /** What comes back later counts as new. */
  #forgetAllBut(items: readonly WatchedItem[]): void {
    const keys = new Set(items.map((item) => keyOf(sourceOf(item))));
    const open = [...this.#questions.values()].flatMap(({ asked = [] }) => asked);
    for (const held of [this.#known, ...open])
      for (const key of held.keys()) if (!keys.has(key)) held.delete(key);
    const kept = new Set(items);
    for (const item of this.#told.keys()) {
      if (kept.has(item)) continue;
      this.#told.delete(item);
      if (item instanceof Camera) releaseVideo(item);
    }
  }

  /** A system has one question at a time. What it wasn't asked for meanwhile, it is asked for as soon as it has answered. */
  async #ask(server: Server, items: readonly WatchedItem[]): Promise<void> {
    const question = this.#questions.get(server.id) ?? { knownAt: steadyNow(), isOld: false };
    this.#questions.set(server.id, question);
    const now = steadyNow();
    if (!question.isOld && now - question.knownAt >= LIFETIME) {
      question.isOld = true;
      this.#giveUp(server);
    }
    if (question.asked) return;
    const asked: Asked = new Map(items.map((item) => [keyOf(item), {}]));
    question.asked = asked;
    const { sessionId } = server;
    let sentAt = now;
    const isWanted = () => {
      sentAt = steadyNow(); // a question may have waited for its turn as long as an answer counts
      return !this.signal?.aborted;
    };
    const answer = await ask<[Status]>('detail', isWanted, (callback) => server.getStatus(callback, items));
    question.asked = undefined;
    if (!answer || this.signal?.aborted) return;
    const [{ success }, status] = answer;
    if (success && status) {
      Object.assign(question, { knownAt: sentAt, isOld: false });
      if (this.#hasOld(server, sentAt)) this.#giveUp(server);
      this.#take(status, asked, sentAt);
    } else if (server.sessionId === sessionId) {
      const system = getSystem(server.id);
      if (system) void checkSession(system); // the next sign of life may be a minute away
    }
    const isNew = (item: WatchedItem) => item.server?.id === server.id && !asked.has(keyOf(item));
    if (server.sessionId !== sessionId || this.options.getItems().map(sourceOf).some(isNew)) this.refresh();
  }

  /** An answer may leave some items out, such as a deleted camera, and so may the next ones. */
  #hasOld(server: Server, now: number): boolean {
    const isOld = ([key, { askedAt }]: [string, Known]) =>
      key.startsWith(`${server.id}/`) && now - askedAt >= LIFETIME;
    return [...this.#known].some(isOld);
  }

  #take({ cameras, triggers, maps }: Status, asked: Asked, askedAt: number): void {
    for (const { instance, ...facts } of [...cameras, ...triggers, ...maps]) {
      const key = instance ? keyOf(instance) : '';
      const heard = asked.get(key);
      if (heard) this.#known.set(key, { ...calm, ...facts, ...heard, askedAt });
    }
    this.#tell();
  }

  #onNews(server: Server, { kind, id, change }: News): void {
    const key = keyIn(server, kind, id);
    Object.assign(this.#questions.get(server.id)?.asked?.get(key) ?? {}, change);
    const facts = this.#known.get(key);
    if (!facts) return; // the answer that is still to come will tell
    this.#known.set(key, { ...facts, ...change });
    this.#tell();
  }

  #tell(): void {
    for (const item of new Set(this.options.getItems())) {
      const facts = this.#known.get(keyOf(sourceOf(item)));
      const told = this.#told.get(item);
      if (facts && item instanceof Camera) noteVideo(item, !facts.loss);
      if (!facts || (told && isSame(told, facts))) continue;
      this.#told.set(item, facts);
      this.options.onStatus(describe(item, facts));
    }
  }

  #giveUp(server: Server): void {
    for (const key of this.#known.keys()) if (key.startsWith(`${server.id}/`)) this.#known.delete(key);
    for (const item of this.#told.keys()) {
      if (item.server?.id !== server.id) continue;
      this.#told.set(item, undefined);
      if (item instanceof Camera) noteVideo(item, true); // whoever asks for its pictures will see
    }
    this.options.onUnknown(server);
  }
}

const calm: Facts = { motion: false, loss: false, triggerState: triggerState.unknown };

/** A digital-PTZ view is as its camera is. */
const sourceOf = (item: WatchedItem): WatchedItem => (item instanceof Camera ? item.sourceCamera : item);

/** What a system can tell by itself of these. It has no news of maps. */
const listNews = ({ server, items }: { server: Server; items: readonly WatchedItem[] }): Followed[] => [
  ...(items.some((item) => item instanceof Camera) ? [{ server, kind: 'camera' } as const] : []),
  ...(items.some((item) => item instanceof Trigger) ? [{ server, kind: 'trigger' } as const] : []),
];

const isSame = (one: Facts, other: Facts): boolean =>
  one.motion === other.motion && one.loss === other.loss && one.triggerState === other.triggerState;

function describe(item: WatchedItem, { motion, loss, triggerState }: Facts): ItemStatus {
  if (item instanceof Camera) return new StatusCameraItem(item, motion, loss);
  if (item instanceof Trigger) return new StatusTriggerItem(item, triggerState);
  return new StatusMapItem(item, motion, loss);
}
