import { randomBytes } from 'node:crypto';
import type { Duplex } from 'node:stream';
import type { WebSocket } from 'ws';
import type { StreamFault } from '../steering';

/**
 * Milliseconds in which a reader must answer a ping. The buffers on the way hold many seconds of video, so only the
 * answer tells that it has got as far as the newest frames.
 */
const PING_INTERVAL = 500;

/** How a binary WebSocket message of 4096 bytes begins. */
const MESSAGE_HEAD = Buffer.from([0x82, 126, 0x10, 0x00]);

/** The WebSocket on which one client gets the frames of one camera. */
export class VideoSocket {
  readonly #socket: WebSocket;
  readonly #connection: Duplex;
  #reader: 'upToDate' | 'pinged' | 'behind' = 'upToDate';
  #halvesNextFrame = false;

  constructor(socket: WebSocket, connection: Duplex) {
    this.#socket = socket;
    this.#connection = connection;
    socket.on('error', () => socket.terminate());
    socket.on('pong', () => {
      this.#reader = 'upToDate';
    });
    const pinging = setInterval(() => this.#ping(), PING_INTERVAL);
    this.onClose(() => clearInterval(pinging));
  }

  /** A frame that was sent now would be old when it is read. */
  get isBehind(): boolean {
    return this.#reader === 'behind';
  }

  send(message: Buffer): void {
    this.#socket.send(this.#halvesNextFrame ? message.subarray(0, message.length / 2) : message);
    this.#halvesNextFrame = false;
  }

  disturb(fault: StreamFault): void {
    switch (fault) {
      case 'garbage':
        for (const rubbish of [randomBytes(2000), randomBytes(7), Buffer.alloc(0), 'No frame'])
          this.#socket.send(rubbish);
        break;
      case 'halfFrame':
        this.#halvesNextFrame = true;
        break;
      case 'cut':
        this.#connection.end(Buffer.concat([MESSAGE_HEAD, randomBytes(2048)]), () =>
          this.#socket.terminate(),
        );
        break;
    }
  }

  close(): void {
    this.#socket.close();
  }

  /** Whichever side closes it, and however. */
  onClose(listener: () => void): void {
    this.#socket.once('close', listener);
  }

  #ping(): void {
    if (this.#reader === 'upToDate') {
      this.#reader = 'pinged';
      this.#socket.ping();
    } else this.#reader = 'behind';
  }
}
