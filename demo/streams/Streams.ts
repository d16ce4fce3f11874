import type { ServerResponse } from 'node:http';
import { WebSocketServer } from 'ws';
import type { StreamFault } from '../steering';
import type { Feed, Outlet } from './Feed';
import { VideoSocket } from './VideoSocket';

/** The video WebSockets of one web service. */
export class Streams {
  /** The cameras send nothing, and the sockets stay open. */
  isPaused = false;
  readonly #server = new WebSocketServer({ noServer: true, clientTracking: false });
  readonly #open = new Map<VideoSocket, Feed>();

  get count(): number {
    return this.#open.size;
  }

  /** Grants an upgrade in place of the response, and lets a feed run for as long as the socket is open. */
  open(
    response: ServerResponse,
    startFeed: (outlet: Outlet) => Feed,
    onOpen: (socket: VideoSocket) => void,
  ): void {
    const { req: incoming } = response;
    response.detachSocket(incoming.socket);
    this.#server.handleUpgrade(incoming, incoming.socket, Buffer.alloc(0), (upgraded) => {
      const socket = new VideoSocket(upgraded, incoming.socket);
      const feed = startFeed({
        isReady: () => !this.isPaused && !socket.isBehind,
        send: (message) => socket.send(message),
      });
      this.#open.set(socket, feed);
      socket.onClose(() => {
        feed.stop();
        this.#open.delete(socket);
      });
      onOpen(socket);
    });
  }

  disturb(fault: StreamFault): void {
    for (const socket of this.#open.keys()) socket.disturb(fault);
  }

  switchClips(): void {
    for (const feed of this.#open.values()) feed.switchClip?.();
  }
}
