import { ResponseStatus } from '../ResponseStatus';
import { type Callback, requireCallback } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import type { Server } from '../Server';
import type { Service } from '../Service';
import type {
  PublicationCallback,
  SubscribeOptions,
  Subscription,
  SubscriptionHandler,
  Topic,
} from './Subscription';
import type { WebsocketConfig } from './WebsocketConfig';

/**
 * Stands for a subscription channel that loads with its first call: every web service has one from the start, and most
 * clients never use it.
 */
export abstract class LateHandler implements SubscriptionHandler {
  abstract readonly isLegacy: boolean;
  #channel: Promise<SubscriptionHandler> | undefined;

  constructor(readonly service: Service | null) {}

  getConfig(callback: Callback<[config: WebsocketConfig]>): void {
    requireCallback(callback);
    this.#load().then((channel) => channel.getConfig(callback), callback);
  }

  init(callback?: ((event?: number) => void) | null, config?: WebsocketConfig, timeout?: number): void {
    this.#load().then(
      (channel) => channel.init(callback, config, timeout),
      () => {}, // whoever subscribes learns of it
    );
  }

  async subscribe(
    topic: Topic | undefined,
    server: Server,
    callback: PublicationCallback,
    options?: SubscribeOptions | null,
    ids?: readonly unknown[],
  ): Promise<Subscription> {
    return (await this.#load()).subscribe(topic, server, callback, options, ids);
  }

  async unsubscribe(subscription: Subscription, acknowledge?: boolean): Promise<Subscription> {
    return (await this.#load()).unsubscribe(subscription, acknowledge);
  }

  close(): void {
    this.#channel?.then(
      (channel) => channel.close(),
      () => {}, // there is nothing to close
    );
  }

  /** All calls wait for the same promise, so they reach the channel in their order. */
  #load(): Promise<SubscriptionHandler> {
    this.#channel ??= this.#create().catch(() => {
      this.#channel = undefined;
      throw new ResponseStatus(false, GENERAL_ERROR);
    });
    return this.#channel;
  }

  async #create(): Promise<SubscriptionHandler> {
    return this.isLegacy
      ? new (await import('./PollingChannel')).PollingChannel(this.service)
      : new (await import('./SocketChannel')).SocketChannel(this.service);
  }
}
