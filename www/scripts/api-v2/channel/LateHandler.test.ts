/*
 * Checks how a handler behaves while its channel can't be loaded: a subscription is refused at
 * once with the error of a lost connection, whereas an init is kept and tried again until the load
 * succeeds. The load is made to fail by overriding create, and a stopped clock decides when the
 * retry comes.
 */
import { expect, test } from 'vitest';
import { follow, startChannel } from '../../../../test/browser/channel';
import { passTime, stopClock } from '../../../../test/browser/stopClock';
import * as KZWEB2 from '..';

const { motion } = KZWEB2.pubSubTopic;

/** A channel whose code can't be loaded until it is told so. */
class DistantChannel extends KZWEB2.WebSocketHandler {
  isInReach = false;

  protected override create() {
    return this.isInReach ? super.create() : Promise.reject(new TypeError('Failed to fetch'));
  }
}

test('a channel that cannot be loaded refuses like one that is cut, and opens once it is there', async () => {
  const { demo, service, server, config } = await startChannel();
  const channel = new DistantChannel(service);
  stopClock();
  const opening = new Promise((resolve) => channel.init(resolve, config));
  const refusal = await follow(channel, motion, server).catch((reason) => reason);
  expect(refusal).toBeInstanceOf(KZWEB2.SubscribeFailure);
  expect(refusal).toMatchObject({
    errorText: 'Subscribe failed. Connection lost.',
    errorCode: KZWEB2.websocketErrorCodes.connectionLost,
    topic: motion,
  });

  // This has to come before the clock moves: the retry calls create when the 3000 ms are over, and
  // a second failure would put it off by another 3000.
  channel.isInReach = true;
  passTime(3000);
  expect(await opening).toBe(KZWEB2.connectionEvent.open);
  const { heard } = await follow(channel, motion, server);
  await demo.publish('motion', [771, true]);
  await expect.poll(() => heard).toEqual([[771, true]]);
  channel.close();
});
