import { ResponseStatus } from '../ResponseStatus';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';
import type { WebsocketConfig } from './WebsocketConfig';

/** A member of `KZWEB2.pubSubTopic`. */
export type Topic = { readonly rawTopicStr: string; readonly idTypes: readonly string[] };

/** What a subscriber hears at once: each topic tells something else. */
export type Publication = readonly unknown[];

/** Hears of each publication, behind the subscription that it belongs to. */
export type PublicationCallback = (subscription: Subscription, ...publication: never[]) => void;

/** One subscription, as its caller holds it. */
export class Subscription {
  /** Whether it still gets publications. */
  isActive = true;

  /**
   * @param subscriptionId what the web service calls it; a new one after a lost connection, if it likes
   * @param topic with its ids and the session
   */
  constructor(
    public subscriptionId = '',
    readonly server: Server | null = null,
    readonly topic = '',
    readonly externalCallback: PublicationCallback = () => {},
  ) {}
}

export type SubscribeOptions = {
  /** Has the web service confirm the request also where it needn't. */
  acknowledge?: boolean;
};

/** Tells of changes on recorders, over a socket or by asking again and again. */
export type SubscriptionHandler = {
  readonly service: Service | null;
  /** Whether it asks again and again. It then has no video. */
  readonly isLegacy: boolean;
  /** Where the web service has its socket. From version 9.6 on it has none, and refuses. */
  getConfig(callback: Callback<[config: WebsocketConfig]>): void;
  /**
   * Opens the socket. Another one that was open is closed, and its subscriptions go on.
   *
   * @param callback hears a `KZWEB2.connectionEvent` when the socket is open; without a socket, nothing and at once
   * @param timeout milliseconds after which a socket that has never opened is given up
   */
  init(callback?: ((event?: number) => void) | null, config?: WebsocketConfig, timeout?: number): void;
  /**
   * @param ids fill the placeholders of the topic: a camera, or its id
   * @returns rejected with a `SubscribeFailure`
   */
  subscribe(
    topic: Topic | undefined,
    server: Server,
    callback: PublicationCallback,
    options?: SubscribeOptions | null,
    ids?: readonly unknown[],
  ): Promise<Subscription>;
  /** @returns rejected with a `KZWEB2.ResponseStatus` */
  unsubscribe(subscription: Subscription, acknowledge?: boolean): Promise<Subscription>;
  /** Ends the socket, all timers and all subscriptions. Whoever waits for an answer gets one. */
  close(): void;
};

/** Why a subscription didn't come about, with what is needed to try again. */
export class SubscribeFailure extends ResponseStatus {
  constructor(
    errorText: string,
    errorCode: number,
    readonly topic: Topic | undefined,
    readonly server: Server,
    readonly callback: PublicationCallback,
  ) {
    super(false, errorText, errorCode);
  }
}

export const LOST_TEXT = 'Subscribe failed. Connection lost.';

export const unknownTopicText = (topic: unknown): string =>
  `Trying to subscribe to unknown KZWEB2.pubSubTopic: ${topic}`;

/** Hands a publication over. A subscriber that fails must not keep it from the others, and the page hears of its error. */
export function deliver(subscription: Subscription, publication: Publication): void {
  try {
    // What has come for a topic is what its subscribers expect.
    subscription.externalCallback(subscription, ...(publication as never[]));
  } catch (error) {
    reportError(error);
  }
}
