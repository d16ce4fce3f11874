/*
 * Checks over real sockets how far a bad frame reaches: a hasty client loses its own socket, while
 * the one opened before it can still subscribe.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { protocolMessageType } from '../../www/scripts/api-v2/head/channelTypes';
import { DemoService } from '../DemoService';
import { writeFrame } from './frames';

/**
 * The last part of a topic is the session, and the id has 32 hexadecimal digits because a frame
 * keeps it in 16 bytes.
 */
const subscribe = (topic: string, data: object) =>
  writeFrame({ type: protocolMessageType.subscribe, flags: 0, id: '0'.repeat(32), topic, data });

test('a mistake of one client ends its own socket, and one about a camera not even that', async () => {
  const demo = await DemoService.start({ version: '9.5.0.0' });
  onTestFinished(() => demo.stop());
  const { port } = (await (await fetch(`${demo.url}brokerconfig.web`)).json()) as { port: number };
  const open = async () => {
    const socket = new WebSocket(`ws://127.0.0.1:${port}`);
    await new Promise((resolve) => socket.once('open', resolve));
    return socket;
  };
  const quiet = vi.spyOn(console, 'error').mockReturnValue();
  onTestFinished(() => quiet.mockRestore());
  const client = await open();
  // `hello` is shorter than the 32-byte head, so reading its lengths throws. The other is a proper
  // frame, but without `options` the look at `requestedSID` throws.
  for (const message of ['hello', subscribe('motion.2', {})]) {
    const hasty = await open();
    const closed = new Promise((resolve) => hasty.once('close', resolve));
    hasty.send(message);
    await closed;
  }
  // A subscription is recorded before its topic is followed, so the refused video topic counts as
  // well. Index 0 is this client, the oldest socket.
  for (const topic of ['videoJPEG.99999.2', 'motion.2']) client.send(subscribe(topic, { options: {} }));
  await expect.poll(() => demo.brokerSockets()[0]?.subscriptions).toHaveLength(2);
  expect(client.readyState).toBe(WebSocket.OPEN);
});
