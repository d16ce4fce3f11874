import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { pipeline, Transform, type TransformCallback } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';

/** Bytes that travel together, so that the pieces of all connections take turns. */
const PIECE = 1400;

/** Milliseconds that are too short to wait for: they add up. */
const MOMENT = 5;

/** Carries so many kilobytes a second, of all connections that are led over it, and in both directions. */
export class SlowRoad {
  /** When all that is on its way has arrived, in milliseconds since 1970. */
  #freeFrom = 0;

  constructor(private readonly speed: number) {}

  /** Gives the far end of the road, at which a connection arrives. */
  async lead(connection: Socket): Promise<Socket> {
    const listener = createServer({ allowHalfOpen: true }).listen(0, '127.0.0.1');
    await once(listener, 'listening');
    const { port } = listener.address() as AddressInfo;
    const near = connect({ port, host: '127.0.0.1', allowHalfOpen: true });
    const [far] = await once(listener, 'connection');
    listener.close();
    far.on('error', ignoreEnd);
    pipeline(connection, this.#createCarrier(), near, ignoreEnd);
    pipeline(near, this.#createCarrier(), connection, ignoreEnd);
    return far;
  }

  #createCarrier(): Transform {
    const carry = async (bytes: Buffer, carrier: Transform) => {
      for (let start = 0; start < bytes.length; start += PIECE) {
        const piece = bytes.subarray(start, start + PIECE);
        const now = Date.now();
        this.#freeFrom = Math.max(this.#freeFrom, now) + piece.length / this.speed;
        if (this.#freeFrom - now > MOMENT) await sleep(this.#freeFrom - now);
        carrier.push(piece);
      }
    };
    return new Transform({
      transform(bytes: Buffer, _encoding, done: TransformCallback) {
        void carry(bytes, this).then(() => done());
      },
    });
  }
}

/** Either side may leave at any time. */
const ignoreEnd = () => {};
