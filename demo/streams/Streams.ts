import type { ServerResponse } from 'node:http';
import { countBy } from 'es-toolkit';
import { WebSocketServer } from 'ws';
import type { Camera, Recorder } from '../site/records';
import type { StreamFault } from '../steering';
import type { Feed, Outlet } from './Feed';
import { VideoSocket } from './VideoSocket';

/** What a client watches on a socket, and the session in which it does. */
export type Watched = { recorder: Recorder; camera: Camera; s: string };

type OpenStream = Watched & { feed: Feed };

/** The video WebSockets of one web service. */
export class Streams {
  /** The cameras send nothing, and the sockets stay open. */
  isPaused = false;
  readonly #server = new WebSocketServer({ noServer: true, clientTracking: false });
  readonly #open = new Map<VideoSocket, OpenStream>();

  get count(): number {
    return this.#open.size;
  }

  /** Those of one recorder, by the ids of its cameras and digital-PTZ views. */
  countByCamera(recorder: Recorder): Record<string, number> {
    const streams = [...this.#open.values()].filter((stream) => stream.recorder === recorder);
    return countBy(streams, ({ camera }) => camera.id);
  }

  /** Those of one session. */
  countOf(session: string): number {
    return [...this.#open.values()].filter(({ s }) => s === session).length;
  }

  /** Grants an upgrade in place of the response, and lets a feed run for as long as the socket is open. */
  open(
    response: ServerResponse,
    watched: Watched,
    startFeed: (outlet: Outlet) => Feed,
    onOpen: (socket: VideoSocket) => void,
  ): void {
    const { req: incoming } = response;
    response.detachSocket(incoming.socket);
    this.#server.handleUpgrade(incoming, incoming.socket, Buffer.alloc(0), (upgraded) => {
      const socket = new VideoSocket(upgraded, incoming.socket);
      const feed = startFeed({
        isReady: () => !this.isPaused && watched.camera.signal?.lostAt === undefined && !socket.isBehind,
        send: (message) => socket.send(message),
      });
      this.#open.set(socket, { ...watched, feed });
      socket.onClose(() => {
        feed.stop();
        this.#open.delete(socket);
      });
      onOpen(socket);
    });
  }

  /** Ends all that show a camera or digital-PTZ view. */
  closeThose(shown: Camera): void {
    for (const [socket, { camera }] of this.#open) if (camera === shown) socket.close();
  }

  disturb(fault: StreamFault): void {
    for (const socket of this.#open.keys()) socket.disturb(fault);
  }

  switchClips(): void {
    for (const { feed } of this.#open.values()) feed.switchClip?.();
  }
}
