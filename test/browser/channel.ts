/*
 * Prepares a subscription channel of a demo web service and records what comes through it.
 * startChannel finds the recorder and the socket's configuration but opens nothing: a test calls
 * connect first, and then follow. The list that follow returns goes on growing as publications
 * arrive.
 */
import { onTestFinished } from 'vitest';
import type { DemoOptions } from '../../demo/steering';
import * as KZWEB2 from '../../www/scripts/api-v2';
import { resultsOf } from './answerOf';
import { startDemo } from './demo';

type Channel = KZWEB2.SubscriptionHandler;
type Topic = Parameters<Channel['subscribe']>[0];

/** A web service that still has a socket for subscriptions, with its first recorder; the channel ends with the test. */
export async function startChannel(options: DemoOptions = {}) {
  // The options come last, so a test may ask for another version.
  const demo = await startDemo({ version: '9.5.0.0', ...options });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  const [[server]] = await resultsOf<[KZWEB2.Server[]]>((callback) => service.getServers(callback));
  if (!server) throw new Error('The web service has no recorder.');
  const channel = service.websocket;
  // Registered before the configuration is fetched, so the channel is closed even if that fails.
  onTestFinished(() => channel.close());
  const [config] = await resultsOf<[KZWEB2.WebsocketConfig]>((callback) => channel.getConfig(callback));
  const connect = () => new Promise((resolve) => channel.init(resolve, config));
  return { demo, service, server, channel, config, connect };
}

/** Subscribes, and gathers what is published. */
export async function follow(
  channel: Channel,
  topic: Topic,
  server: KZWEB2.Server,
  ids?: readonly unknown[],
): Promise<{ subscription: KZWEB2.Subscription; heard: unknown[][] }> {
  const heard: unknown[][] = [];
  const hear = (_subscription: KZWEB2.Subscription, ...publication: unknown[]) => heard.push(publication);
  const subscription = await channel.subscribe(topic, server, hear, { acknowledge: true }, ids);
  return { subscription, heard };
}
