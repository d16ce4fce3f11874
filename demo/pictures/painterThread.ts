/*
 * Draws pictures away from the main thread: an order that arrives on the port is answered with a
 * delivery of the same id, holding either the JPEG or the error's text.
 */
import { parentPort } from 'node:worker_threads';
import type { Picture } from './Picture';
import { Painter } from './paint/Painter';

export type Order = { readonly id: number; readonly picture: Picture };

/** What comes back for an order. */
export type Delivery = { readonly id: number; readonly jpeg?: Uint8Array; readonly errorText?: string };

const painter = new Painter();

function draw({ id, picture }: Order): Delivery {
  try {
    return { id, jpeg: painter.draw(picture) };
  } catch (error) {
    return { id, errorText: String(error) };
  }
}

parentPort?.on('message', (order: Order) => parentPort?.postMessage(draw(order)));
