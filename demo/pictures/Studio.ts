import { Worker } from 'node:worker_threads';
import type { Picture } from './Picture';

type Order = { readonly deliver: (jpeg: Buffer) => void; readonly fail: (error: Error) => void };

/** A thread that draws pictures. It starts with the first one and holds no process open while it rests. */
export class Studio {
  #worker: Worker | undefined;
  #lastId = 0;
  readonly #orders = new Map<number, Order>();

  draw(picture: Picture): Promise<Buffer> {
    return new Promise((deliver, fail) => {
      const id = ++this.#lastId;
      this.#orders.set(id, { deliver, fail });
      this.#worker ??= this.#start();
      this.#worker.ref();
      this.#worker.postMessage({ id, picture });
    });
  }

  async close(): Promise<void> {
    const worker = this.#worker;
    this.#end(new Error('The pictures were closed.'));
    await worker?.terminate();
  }

  #start(): Worker {
    const worker = new Worker(new URL('./painterThread.mjs', import.meta.url));
    worker.on('message', ({ id, jpeg }: { id: number; jpeg: Uint8Array }) => {
      const order = this.#orders.get(id);
      this.#orders.delete(id);
      if (this.#orders.size === 0) worker.unref();
      order?.deliver(Buffer.from(jpeg.buffer, jpeg.byteOffset, jpeg.byteLength));
    });
    worker.on('error', (error) => this.#end(error));
    return worker;
  }

  /** The next picture starts a new thread. */
  #end(error: Error): void {
    this.#worker = undefined;
    for (const { fail } of this.#orders.values()) fail(error);
    this.#orders.clear();
  }
}
