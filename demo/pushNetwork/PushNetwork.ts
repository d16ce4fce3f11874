import type { ServerResponse } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';

/** How many notifications wait for a phone that is away. */
const KEPT_NOTIFICATIONS = 20;

type Phone = { sockets: Set<WebSocket>; waiting: string[] };

/** Stands in for the networks that carry notifications from web services to phones, which are known by their tokens. */
export class PushNetwork {
  readonly #server = new WebSocketServer({ noServer: true, clientTracking: false });
  readonly #phones = new Map<string, Phone>();
  readonly #wishListeners = new Set<(token: string) => void>();

  /** Grants a phone its socket in place of the response. Whatever it sends there is the wish that something happens. */
  connect(response: ServerResponse, token: string): void {
    const { req: incoming } = response;
    response.detachSocket(incoming.socket);
    this.#server.handleUpgrade(incoming, incoming.socket, Buffer.alloc(0), (socket) => {
      const { sockets, waiting } = this.#findPhone(token);
      sockets.add(socket);
      socket.on('error', () => socket.terminate());
      socket.on('message', () => {
        for (const listener of this.#wishListeners) listener(token);
      });
      socket.once('close', () => sockets.delete(socket));
      for (const notification of waiting.splice(0)) socket.send(notification);
    });
  }

  /** Whatever it is: the network doesn't look into it. */
  send(token: string, notification: unknown): void {
    const text = JSON.stringify(notification);
    const { sockets, waiting } = this.#findPhone(token);
    if (sockets.size === 0)
      waiting.splice(0, waiting.length, ...[...waiting, text].slice(-KEPT_NOTIFICATIONS));
    for (const socket of sockets) socket.send(text);
  }

  /** Tells whose phone wants all that to happen of which it is notified. */
  onWish(listener: (token: string) => void): () => void {
    this.#wishListeners.add(listener);
    return () => this.#wishListeners.delete(listener);
  }

  #findPhone(token: string): Phone {
    const phone = this.#phones.get(token) ?? { sockets: new Set(), waiting: [] };
    this.#phones.set(token, phone);
    return phone;
  }
}

/** All web services of the process share it, as all web services share the real ones. */
export const pushNetwork = new PushNetwork();
