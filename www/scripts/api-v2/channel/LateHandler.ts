import { websocketErrorCodes } from '../head/channelTypes';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, requireCallback } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import type { Server } from '../Server';
import type { Service } from '../Service';
import {
  LOST_TEXT,
  type PublicationCallback,
  SubscribeFailure,
  type SubscribeOptions,
  type Subscription,
  type SubscriptionHandler,
  type Topic,
} from './Subscription';
import type { WebsocketConfig } from './WebsocketConfig';

/** Milliseconds until a channel that is to be opened, and couldn't be loaded, is loaded again. */
const RETRY_DELAY = 3000;

type Opening = (channel: SubscriptionHandler) => void;

/**
 * Stands for a subscription channel that loads with its first call: every web service has one from the start, and most
 * clients never use it.
 */
export abstract class LateHandler implements SubscriptionHandler {
  abstract readonly isLegacy: boolean;
  #channel: Promise<SubscriptionHandler> | undefined;
  /** What `init` still has to do, since there was no channel yet. */
  #opening: Opening | undefined;

  constructor(readonly service: Service | null) {}

  getConfig(callback: Callback<[config: WebsocketConfig]>): void {
    requireCallback(callback);
    this.#load().then((channel) => channel.getConfig(callback), callback);
  }

  init(callback?: ((event?: number) => void) | null, config?: WebsocketConfig, timeout?: number): void {
    const open: Opening = (channel) => channel.init(callback, config, timeout);
    this.#load().then(open, () => this.#openLater(open));
  }

  subscribe(
    topic: Topic | undefined,
    server: Server,
    callback: PublicationCallback,
    options?: SubscribeOptions | null,
    ids?: readonly unknown[],
  ): Promise<Subscription> {
    return this.#load().then(
      (channel) => channel.subscribe(topic, server, callback, options, ids),
      () => {
        const { connectionLost } = websocketErrorCodes;
        throw new SubscribeFailure(LOST_TEXT, connectionLost, topic, server, callback);
      },
    );
  }

  async unsubscribe(subscription: Subscription, acknowledge?: boolean): Promise<Subscription> {
    return (await this.#load()).unsubscribe(subscription, acknowledge);
  }

  close(): void {
    const forget = () => {
      this.#opening = undefined;
    };
    forget();
    this.#channel?.then((channel) => channel.close(), forget);
  }

  /** Whoever waits for the socket makes no other call that would load the channel. */
  #openLater(open: Opening): void {
    this.#opening = open;
    setTimeout(() => {
      if (this.#opening === open) this.#load().catch(() => this.#openLater(open));
    }, RETRY_DELAY);
  }

  /** All calls wait for the same promise, so they reach the channel in their order. */
  #load(): Promise<SubscriptionHandler> {
    this.#channel ??= this.create().then(
      (channel) => {
        this.#opening?.(channel);
        this.#opening = undefined;
        return channel;
      },
      () => {
        this.#channel = undefined;
        throw new ResponseStatus(false, GENERAL_ERROR);
      },
    );
    return this.#channel;
  }

  protected async create(): Promise<SubscriptionHandler> {
    return this.isLegacy
      ? new (await import('./PollingChannel')).PollingChannel(this.service)
      : new (await import('./SocketChannel')).SocketChannel(this.service);
  }
}
