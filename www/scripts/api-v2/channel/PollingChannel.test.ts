/*
 * Checks the polling channel against a demo web service: how many requests its topics cost, who
 * hears which answer, and what becomes of a poll that is under way when somebody leaves or the
 * channel closes. Time stands still unless a test moves it, so polls start in steps of one period.
 * Each step first waits until the expected number of timers has been set, because a topic that is
 * still polling has no timer that could fire.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { cameraIds } from '../../../../demo/site/depot/cameras';
import type { DemoOptions } from '../../../../demo/steering';
import { follow } from '../../../../test/browser/channel';
import { startDepot } from '../../../../test/browser/depot';
import { passTime, stopClock } from '../../../../test/browser/stopClock';
import * as KZWEB2 from '..';

const { pubSubTopic, urls } = KZWEB2;

/** Milliseconds between an answer and the next question. */
const PERIOD = 3000;

/**
 * Requests made while the demo starts are forgotten, so the counts in the tests begin at zero.
 * Every channel made here is closed when its test finishes, which ends its timers.
 */
async function startPolling(options: DemoOptions = {}) {
  const started = await startDepot({ anyOrigin: true, ...options });
  await started.demo.forgetRequests();
  stopClock();
  // The recorded calls stay listed after a timer has fired or been cleared, so what is counted
  // from them are waits begun, not waits still running.
  const timers = vi.spyOn(window, 'setTimeout');
  onTestFinished(() => timers.mockRestore());
  /** How often a topic has begun to wait for its next poll. */
  const countWaits = () =>
    timers.mock.calls.filter(([work, delay]) => delay === PERIOD && `${work}`.includes('poll')).length;
  let cycles = 0;
  const createChannel = () => {
    const channel = new KZWEB2.LegacyWebSocketHandler(started.service);
    onTestFinished(() => channel.close());
    return channel;
  };
  /**
   * Has everything polled once the last polls are over, and waits until this path has been asked so often in all.
   * @param topics how many are polled, each channel's counted by themselves
   */
  const cycle = async (path: string, count: number, topics = 1) => {
    // A topic begins to wait when it gets its first subscriber and again after each poll. With
    // three topics that makes 3 waits before the first cycle and 6 before the second. The counter
    // rises once for each cycle, however often the check is repeated.
    await expect.poll(countWaits).toBe(topics * ++cycles);
    passTime(PERIOD);
    await expect.poll(async () => (await started.demo.requests(path)).length).toBe(count);
  };
  return { ...started, createChannel, channel: createChannel(), cycle, countWaits };
}

test('further subscribers cost no request, and all of them hear the same', async () => {
  const { depot, channel, cycle, demo } = await startPolling();
  const topics = [pubSubTopic.devices, pubSubTopic.devices, pubSubTopic.server, pubSubTopic.devices];
  const followed = await Promise.all(topics.map((topic) => follow(channel, topic, depot)));
  // Four subscriptions make only two polled topics, devices and server, hence the 2.
  await cycle(urls.getServerList, 1, 2);
  await expect.poll(() => followed.map(({ heard }) => heard.length)).toEqual([1, 1, 1, 1]);
  expect(await demo.requests(urls.devices)).toHaveLength(1);
  // This compares identity: subscribers of one topic are handed the same object, not equal copies.
  expect(followed[1]?.heard[0]?.[0]).toBe(followed[0]?.heard[0]?.[0]);
});

test('a topic that hangs holds up only its own news, and one list of recorders serves them all', async () => {
  const { demo, service, depot, channel, countWaits } = await startPolling({
    recorders: ['depot', 'warehouse'],
  });
  const warehouse = new KZWEB2.Server(service, 'Warehouse', '12', false);
  const { server, devices } = pubSubTopic;
  await demo.hold({ path: urls.devices, recorder: depot.id });
  const [ofDepot, ofWarehouse] = [
    await follow(channel, server, depot),
    await follow(channel, server, warehouse),
  ];
  const silent = await follow(channel, devices, depot);
  const told = await follow(channel, devices, warehouse);

  // The clock is moved directly here, since cycle expects every topic to wait again and the held
  // one doesn't.
  passTime(PERIOD);
  await expect.poll(() => told.heard.length).toBe(1);
  expect([ofDepot, ofWarehouse].map(({ heard }) => heard.length)).toEqual([1, 1]);
  // Both server topics ask within the same period and belong to the same service object, by which
  // shared answers are kept.
  expect(await demo.requests(urls.getServerList)).toHaveLength(1);

  // Four waits come from subscribing and three from the topics that were answered. The held one is
  // still polling and has set no new timer.
  await expect.poll(countWaits).toBe(4 + 3);
  passTime(PERIOD);
  await expect.poll(() => [ofDepot, told].map(({ heard }) => heard.length)).toEqual([2, 2]);
  expect(silent.heard).toEqual([]);
  await demo.release(urls.devices);
  await expect.poll(() => silent.heard.length).toBe(1);
});

test('each channel has its own memory, one answer tells of motion and loss, and a refusal is no empty list', async () => {
  const { demo, depot, channel, createChannel, cycle } = await startPolling();
  const { loss, motion } = pubSubTopic;
  const followed = [await follow(channel, loss, depot), await follow(createChannel(), loss, depot)];
  const moved = await follow(channel, motion, depot);
  await demo.setCameraStatus(depot.id, cameraIds.yard, { loss: false, motion: false }); // somebody may be walking there
  // Three topics cost two requests in each cycle: loss and motion of the first channel share one
  // answer, and the second channel asks for itself. Refused requests count too, so the totals are
  // 2, 4 and 6.
  await cycle(urls.legacyWebsocketStatus, 2, 3);
  await demo.answer(urls.legacyWebsocketStatus, { body: { success: false, errorText: 'Busy' } });
  await cycle(urls.legacyWebsocketStatus, 4, 3);
  await demo.release(urls.legacyWebsocketStatus);
  await demo.setCameraStatus(depot.id, cameraIds.yard, { loss: true, motion: true });
  await cycle(urls.legacyWebsocketStatus, 6, 3);
  // Three cycles leave one entry for each follower: neither the first answer nor the refusal has
  // told of this camera, and the change after them is still noticed.
  await expect
    .poll(() => followed.map(({ heard }) => heard))
    .toEqual([[[cameraIds.yard, true]], [[cameraIds.yard, true]]]);
  const moves = () => moved.heard.filter(([id]) => id === cameraIds.yard); // elsewhere, people come and go
  await expect.poll(moves).toEqual([[cameraIds.yard, true]]);
});

test('recorders of two web services are told apart, also when their ids are the same', async () => {
  const { demo, depot, channel, cycle } = await startPolling();
  const other = await startDepot({ anyOrigin: true });
  expect(other.depot.id).toBe(depot.id);
  const { triggers } = pubSubTopic;
  const followed = [await follow(channel, triggers, depot), await follow(channel, triggers, other.depot)];
  await cycle(urls.trigger, 1, 2);
  // The other web service keeps its own record of requests, which cycle doesn't look at.
  await expect.poll(async () => (await other.demo.requests(urls.trigger)).length).toBe(1);
  // Each web service gets a different trigger, so news that reached the wrong follower would show
  // in the ids.
  await demo.setTrigger(depot.id, 1, true);
  await other.demo.setTrigger(depot.id, 2, true);
  await cycle(urls.trigger, 2, 2);
  const changed = () => followed.map(({ heard }) => heard.map(([trigger]) => (trigger as KZWEB2.Trigger).id));
  await expect.poll(changed).toEqual([['1'], ['2']]);
});

test('who leaves during a cycle hears nothing more, and nobody is passed over', async () => {
  const { demo, depot, channel, cycle } = await startPolling();
  const first = await follow(channel, pubSubTopic.devices, depot);
  const second = await follow(channel, pubSubTopic.plugins, depot);
  const third = await follow(channel, pubSubTopic.userGroups, depot);
  await demo.hold(urls.devices);
  await cycle(urls.devices, 1, 3);
  // The answer is still held, so this topic loses its only subscriber in the middle of its poll.
  // Subscribers are looked up when a publication arrives, and by then there is none.
  await channel.unsubscribe(first.subscription);
  await demo.release(urls.devices);
  await expect.poll(() => [second, third].every(({ heard }) => heard.length > 0)).toBe(true);
  expect(first.heard).toEqual([]);
  // The first unsubscribe has taken the subscription out of its topic, so a second one finds it
  // nowhere and is refused.
  await expect(channel.unsubscribe(first.subscription)).rejects.toMatchObject({
    errorCode: KZWEB2.websocketErrorCodes.unknownTopic,
  });
});

test('a channel that is closed during a cycle says nothing more, until it is used again', async () => {
  const { demo, depot, channel, cycle, countWaits } = await startPolling();
  const before = await follow(channel, pubSubTopic.devices, depot);
  await demo.hold(urls.devices);
  await cycle(urls.devices, 1);
  channel.close();
  // Closing has emptied the channel's map, so this makes a new polled topic under the same key,
  // apart from the one whose poll is still held.
  const after = await follow(channel, pubSubTopic.devices, depot);
  await demo.release(urls.devices);
  passTime(PERIOD);
  await expect.poll(() => after.heard.length).toBe(1);
  // The three are one wait for each of the two subscriptions and one after the poll of the second
  // topic.
  await expect.poll(countWaits).toBe(3); // the first cycle has left nothing that goes on
  expect([before.heard, before.subscription.isActive]).toEqual([[], false]);
});

test('the list of security devices serves the other topics only while somebody subscribes to it', async () => {
  const { demo, depot, channel, cycle, countWaits } = await startPolling();
  const devices = await follow(channel, pubSubTopic.securityIntegrationDevices, depot);
  const connections = await follow(channel, pubSubTopic.securityIntegrationDeviceConnection, depot);
  await cycle(urls.securityIntegrationDevices, 1, 2);
  await expect.poll(() => connections.heard.length).toBeGreaterThan(0);
  // Both topics must be waiting again before one is left: two waits from subscribing and two after
  // the first polls.
  await expect.poll(countWaits).toBe(4);
  await channel.unsubscribe(devices.subscription);
  // The 2 still fits, though one topic has been left: four waits have begun, and clearing a timer
  // takes none back. Only the connections topic asks now, which brings the requests to two.
  await cycle(urls.securityIntegrationDevices, 2, 2);
  await channel.unsubscribe(connections.subscription);
  await demo.forgetRequests();
  // More than three periods pass. Without subscribers a waiting topic has had its timer cleared,
  // and a polling one sets no new timer.
  passTime(10_000);
  expect(await demo.requests()).toEqual([]);
});
