import { on, once } from 'node:events';
import { onTestFinished } from 'vitest';
import { WebSocket } from 'ws';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { DemoService } from '../DemoService';

/** Opens a video WebSocket for the running test. Fails when the web service doesn't grant it. */
export async function openStream({ url }: DemoService, query: string) {
  const socket = new WebSocket(`${url.replace('http', 'ws')}${urls.video}?${query}`, {
    rejectUnauthorized: false,
  });
  onTestFinished(() => socket.terminate());
  const messages = on(socket, 'message');
  /** Gives the code with which it has closed. */
  const closed = new Promise<number>((resolve) => socket.once('close', resolve));
  await once(socket, 'open');

  const next = async (): Promise<Buffer> => (await messages.next()).value[0];
  const take = async (count: number) => {
    const taken: Buffer[] = [];
    while (taken.length < count) taken.push(await next());
    return taken;
  };
  return { socket, closed, next, take };
}
