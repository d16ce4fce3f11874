/*
 * Accepts WebSocket upgrades and wraps each in a `ChannelSocket`, which then handles its own
 * frames. Steering calls are passed on to all sockets so far, and closed ones ignore what they are
 * told to send. To learn what a topic tells, a socket calls back here, and the broker runs the web
 * service's own route under the subscriber's session.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { WebSocketServer } from 'ws';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { Entrances } from '../Entrances';
import type { DemoRequest, Route } from '../http';
import { createRoutes } from '../routes';
import type { Site } from '../Site';
import type { BrokerBehaviour, BrokerSocket } from '../steering';
import { ChannelSocket } from './ChannelSocket';
import type { Ask } from './topics';

/** The subscription channel of a web service: sockets on a port of their own, which opens when somebody asks for it. */
export class Broker {
  /**
   * One object shared with all sockets. It is changed in place and must not be replaced, or open
   * sockets would keep the old behaviour.
   */
  readonly #behaviour: BrokerBehaviour = {};
  readonly entrances = new Entrances((incoming, response) => this.#receive(incoming, response));
  readonly #server = new WebSocketServer({ noServer: true, clientTracking: false });
  /**
   * Closed sockets stay in the list, because `sockets()` reports them too.
   */
  readonly #sockets: ChannelSocket[] = [];

  #routes: ReadonlyMap<string, Route> | undefined;
  /** What a recorder leaves out of its answers is missing here as well. */
  spoil = (_request: DemoRequest, body: unknown): unknown => body;

  constructor(private readonly site: Site) {}

  behave(behaviour: BrokerBehaviour): void {
    // What isn't named keeps its value: `{ givesOtherIds: true }` doesn't end a hold on
    // confirmations. Once there is no hold, the sockets send what they kept; with nothing kept,
    // that sends nothing.
    Object.assign(this.#behaviour, behaviour);
    if (!this.#behaviour.holdsConfirmations) for (const socket of this.#sockets) socket.release();
  }

  cut(): void {
    this.entrances.cutConnections();
  }

  setOffline(isOffline: boolean): void {
    this.entrances.setOffline(isOffline);
  }

  close(): Promise<void> {
    return this.entrances.closeAll();
  }

  send(message: Buffer | string): void {
    for (const socket of this.#sockets) socket.send(message);
  }

  publish(topic: string, args: readonly unknown[], blob?: Buffer): void {
    for (const socket of this.#sockets) socket.publish(topic, args, blob);
  }

  /** All sockets so far, oldest first. */
  sockets(): BrokerSocket[] {
    return this.#sockets.map(({ record }) => record);
  }

  /** The video topics that a session has on open sockets. */
  countVideo(session: string): number {
    // The record of a closed socket keeps its subscriptions, so closed ones are left out first.
    // For session `2`, `videoJPEG.771.2` counts and `motion.2` doesn't; a topic subscribed to
    // twice counts twice.
    const open = this.sockets().filter(({ closedAt }) => closedAt === undefined);
    const topics = open.flatMap(({ subscriptions }) => subscriptions.map(({ topic }) => topic));
    return topics.filter((topic) => topic.startsWith('video') && topic.endsWith(`.${session}`)).length;
  }

  #receive(incoming: IncomingMessage, response: ServerResponse): void {
    if (incoming.headers.upgrade?.toLowerCase() !== 'websocket') {
      response.writeHead(426).end();
      return;
    }
    // The handshake is written straight to the socket by `ws`, so the HTTP response has to let go
    // of it first.
    response.detachSocket(incoming.socket);
    this.#server.handleUpgrade(incoming, incoming.socket, Buffer.alloc(0), (upgraded) => {
      const ask = (s: string) => this.#askAs(incoming, s);
      const socket = new ChannelSocket(upgraded, this.site, this.#behaviour, ask);
      this.#sockets.push(socket);
      // Closed only after it was listed, so it still shows up among the sockets.
      if (this.#behaviour.closesAtOnce) socket.close();
    });
  }

  /**
   * Under session `2`, asking for `camera` with `{ camera: '771' }` gives the route the data
   * `s=2&camera=771`.
   */
  #askAs(incoming: IncomingMessage, s: string): Ask {
    return async <Reply>(name: keyof typeof urls, more: Record<string, string> = {}) => {
      this.#routes ??= createRoutes(this.site);
      const path = urls[name];
      const data = new URLSearchParams({ s, ...more });
      const request = {
        method: 'GET',
        path,
        argument: '',
        query: data,
        data,
        body: Buffer.alloc(0),
        incoming,
      };
      // The route is called as a function, without a request over the network; `incoming` is the
      // upgrade request of the socket.
      const reply = await this.#routes.get(path)?.(request);
      // A missing route, no reply or a stream can't be told as a topic. The socket's look catches
      // the error and publishes nothing that time.
      if (!reply || 'stream' in reply) throw new Error(`${path} doesn't tell.`);
      return this.spoil(request, reply.body) as Reply;
    };
  }
}
