/*
 * Hands pictures to a worker thread and settles a promise for each when the answer with its id
 * returns. The map of customers holds what is still owed: while it has entries the worker keeps
 * the process alive, and once it is empty the worker no longer does. An error of the thread or a
 * call of `close` rejects all that is owed and forgets the worker.
 */
import { Worker } from 'node:worker_threads';
import type { Picture } from './Picture';
import type { Delivery, Order } from './painterThread';

type Customer = { readonly deliver: (jpeg: Buffer) => void; readonly fail: (error: Error) => void };

/** A thread that draws pictures. It starts with the first one and holds no process open while it rests. */
export class Studio {
  #worker: Worker | undefined;
  /**
   * Goes on counting when a new thread starts, so a late answer from an old one can't reach
   * another customer.
   */
  #lastId = 0;
  readonly #customers = new Map<number, Customer>();

  draw(picture: Picture): Promise<Buffer> {
    return new Promise((deliver, fail) => {
      const order: Order = { id: ++this.#lastId, picture };
      this.#customers.set(order.id, { deliver, fail });
      this.#worker ??= this.#start();
      // Undoes the `unref` of a resting thread; otherwise the process could exit before the answer
      // comes.
      this.#worker.ref();
      this.#worker.postMessage(order);
    });
  }

  async close(): Promise<void> {
    // Fetched first, because `#end` clears the field and there would be nothing left to terminate.
    const worker = this.#worker;
    this.#end(new Error('The pictures were closed.'));
    await worker?.terminate();
  }

  #start(): Worker {
    const worker = new Worker(new URL('./painterThread.mjs', import.meta.url));
    worker.on('message', ({ id, jpeg, errorText }: Delivery) => {
      const customer = this.#customers.get(id);
      this.#customers.delete(id);
      if (this.#customers.size === 0) worker.unref();
      // Wraps the bytes that came without copying them; offset and length matter, as they may be a
      // section of a larger buffer.
      if (jpeg) customer?.deliver(Buffer.from(jpeg.buffer, jpeg.byteOffset, jpeg.byteLength));
      else customer?.fail(new Error(errorText));
    });
    worker.on('error', (error) => this.#end(error));
    return worker;
  }

  /** Leaves the thread; the next picture starts a new one. */
  #end(error: Error): void {
    this.#worker = undefined;
    for (const { fail } of this.#customers.values()) fail(error);
    this.#customers.clear();
  }
}
