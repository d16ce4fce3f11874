/*
 * Drives the subscription channel against a demo broker and checks what subscribers hear, what the
 * broker still holds, and how interrupted or refused requests end. The tests steer the broker from
 * outside, by publishing, cutting sockets or holding back confirmations, and compare the `heard`
 * lists of followers with the broker's own list of sockets and subscriptions. Effects arrive
 * asynchronously, so they are polled for. Where something must not happen, a test first waits for
 * another event that shows the moment has passed, and only then looks for the absence.
 */
import { expect, onTestFinished, test } from 'vitest';
import { cameraIds } from '../../../../demo/site/depot/cameras';
import { deviceIds, sensorIds } from '../../../../demo/site/depot/securityDevices';
import type { BrokerSocket, DemoOptions } from '../../../../demo/steering';
import { follow, startChannel } from '../../../../test/browser/channel';
import type { Demo } from '../../../../test/browser/demo';
import { reportedError } from '../../../../test/browser/reportedError';
import * as KZWEB2 from '..';

const { config: settings, pubSubTopic, urls, websocketErrorCodes: errors } = KZWEB2;
const { motion, loss } = pubSubTopic;
const { mainGate } = cameraIds;

/** What is told under this id, only a test can have published. */
const NO_CAMERA = 7;

/** Makes the time short in which a request must be confirmed. */
function limitPatience(milliseconds: number): void {
  // The settings are shared, so the old value is put back when the test ends. The channel reads
  // the limit as it begins to wait for a confirmation: a call to this function has no effect on
  // requests already under way.
  const { requestTimeout } = settings;
  settings.requestTimeout = milliseconds;
  onTestFinished(() => {
    settings.requestTimeout = requestTimeout;
  });
}

const openSockets = async (demo: Demo): Promise<BrokerSocket[]> =>
  (await demo.brokerSockets()).filter(({ closedAt }) => closedAt === undefined);

/** The topics that the web service holds, one for each subscription. */
const topicsHeld = async (demo: Demo) =>
  (await openSockets(demo)).flatMap(({ subscriptions }) => subscriptions.map(({ topic }) => topic)).sort();

async function startConnected(options: DemoOptions = {}) {
  const started = await startChannel(options);
  await started.connect();
  return started;
}

const logLines = () => KZWEB2.logger.main.storedLogs('log').map(({ args }) => args.join(' '));

/** Cuts every socket, and waits for the next one. */
async function cut(demo: Demo): Promise<void> {
  // Closed sockets stay in the broker's list, so a longer list means that a new socket has
  // arrived. The count must be taken before the cut, or a quick reconnection would be counted
  // already and the poll would wait in vain.
  const count = (await demo.brokerSockets()).length;
  await demo.cutBroker();
  await expect.poll(async () => (await demo.brokerSockets()).length).toBeGreaterThan(count);
}

test('one publication reaches each subscriber of a topic, until the last one has left', async () => {
  const { demo, server, channel } = await startConnected();
  const [one, other] = [await follow(channel, motion, server), await follow(channel, motion, server)];
  await demo.publish('motion', [771, true]);
  await expect.poll(() => [one.heard, other.heard]).toEqual([[[771, true]], [[771, true]]]);

  // The other subscription still wants the topic, so the channel ends this one locally and sends
  // nothing. An unsubscribe request here would end the topic for both.
  await channel.unsubscribe(one.subscription);
  expect(one.subscription.isActive).toBe(false);
  await demo.publish('motion', [771, false]);
  // Waiting for the second follower first gives the check below its meaning: by then the
  // publication has been handed out, and `one` was passed over.
  await expect.poll(() => other.heard.at(-1)).toEqual([771, false]);
  expect(one.heard).toHaveLength(1);

  // Now the last one leaves and the request does go out. The promise resolves on the broker's
  // confirmation, so the topics can be read once, without polling.
  await channel.unsubscribe(other.subscription);
  expect(await topicsHeld(demo)).toEqual([]);
});

test('a subscriber that fails keeps nothing from the others, and the page hears of its error', async () => {
  const { demo, server, channel } = await startConnected();
  const mistake = new Error('I am broken.');
  const fail = () => {
    throw mistake;
  };
  const reported = reportedError();
  // The failing subscriber comes first because publications are handed out in the order of
  // confirmation. If its error weren't caught for each delivery, the follower after it would hear
  // nothing.
  await channel.subscribe(motion, server, fail);
  const { heard } = await follow(channel, motion, server);
  await demo.publish('motion', [771, true]);
  await expect.poll(() => heard).toEqual([[771, true]]);
  expect(await reported).toBe(mistake);
});

test('what is no frame, or lies about its lengths, harms nobody', async () => {
  const { demo, server, channel } = await startConnected();
  const { heard } = await follow(channel, motion, server);
  const head = [4, 0, 2, ...Array<number>(19).fill(0)];
  const topic = [...new TextEncoder().encode(`motion.${server.id}`)];
  const data = [...new TextEncoder().encode('{"data":{"args":5}}')];
  // Each length is written as a single array element, which holds only while the topic and the
  // data are shorter than 256 bytes. The data here has 19.
  const lengths = [0, topic.length, 0, 0, 0, data.length, 0, 0, 0, 0];
  for (const message of [
    'motion',
    [],
    [4, 0, 2],
    [...head, ...lengths, ...topic], // data is missing
    [...head, ...lengths, ...topic, ...data, 0], // something is left
    [...head, 0, 0, 0, 0, 0, 0, 0xff, 0xff, 0xff, 0xff],
    [...head, ...lengths, ...topic, ...data], // arguments that are no list
    [99, ...head.slice(1), ...lengths, ...topic, ...data],
  ])
    await demo.sendFromBroker(message);
  // A sound publication follows the bad messages. Once it is heard, an exact match of the whole
  // list shows that none of the earlier ones was delivered.
  await demo.publish('motion', [771, true]);
  await expect.poll(() => heard).toEqual([[771, true]]);
  expect(await openSockets(demo)).toHaveLength(1);
});

test.each([{ givesOtherIds: false }, { givesOtherIds: true }])(
  'a subscription lives on through cuts, also one during its renewal, other ids: $givesOtherIds',
  async ({ givesOtherIds }) => {
    const { demo, server, channel } = await startConnected();
    const [kept, ended] = [await follow(channel, motion, server), await follow(channel, loss, server)];
    // Confirmations are held only after both subscriptions have theirs. From here on renewals
    // reach the broker but stay open in the channel, so the second cut falls into the middle of a
    // renewal. The subscriptions survive it because they stay listed under their topics, apart
    // from the pending requests.
    await demo.setBroker({ givesOtherIds, holdsConfirmations: true });
    await cut(demo);
    await expect.poll(() => topicsHeld(demo)).toHaveLength(2); // renewed, but not confirmed
    await cut(demo);
    await expect.poll(() => topicsHeld(demo)).toHaveLength(2);

    // Not awaited yet, since the confirmation of this request is held back too. The unsubscribe
    // goes out under the old id while the renewal is still open. If the broker then confirms the
    // renewal under another id, the channel finds the topic gone and sends a second unsubscribe
    // for the new id; with the same id, the first one was enough.
    const ending = channel.unsubscribe(ended.subscription);
    await demo.setBroker({ holdsConfirmations: false });
    await expect(ending).resolves.toBe(ended.subscription);
    await expect.poll(() => topicsHeld(demo)).toEqual([kept.subscription.topic]);

    // After a cut the followers may also be told the current state of real cameras. Only an id
    // that no camera has proves that this publication came through, and for the same reason the
    // list is searched rather than compared whole.
    await demo.publish('motion', [NO_CAMERA, true]);
    await expect.poll(() => kept.heard).toContainEqual([NO_CAMERA, true]);
    const [{ subscriptions = [] } = {}] = await openSockets(demo);
    // The caller's object takes over the id of each confirmation, so it must match the broker's
    // even after two renewals.
    expect(subscriptions.map(({ id }) => id)).toEqual([kept.subscription.subscriptionId]);
    await channel.unsubscribe(kept.subscription);
    expect(await topicsHeld(demo)).toEqual([]);
  },
);

test('what has changed while the socket was cut is told once there is another, to all who are still there', async () => {
  const { demo, server, channel } = await startConnected();
  const [one, other] = [await follow(channel, loss, server), await follow(channel, loss, server)];
  const connections = await follow(channel, pubSubTopic.deviceConnection, server);
  await demo.setOffline(true);
  await demo.setCameraStatus(server.id, mainGate, { loss: true });
  await demo.setOffline(false);
  for (const { heard } of [one, other]) await expect.poll(() => heard).toContainEqual([mainGate, true]);
  await expect.poll(() => connections.heard).toContainEqual([mainGate, false]);
  // Two topics, three followers, one request: the answer serves both `loss` and
  // `deviceConnection`. The first subscription to a topic asks for nothing, as there is nobody yet
  // who could have missed something.
  expect(await demo.requests(urls.legacyWebsocketStatus)).toHaveLength(1);
});

test('a recorder that is silent after a cut holds up no other, and whoever leaves it hears nothing', async () => {
  const { demo, service, server, channel } = await startConnected({ recorders: ['depot', 'warehouse'] });
  const warehouse = new KZWEB2.Server(service, 'Warehouse', '12', false);
  const [left, kept] = [await follow(channel, loss, server), await follow(channel, loss, server)];
  const told = await follow(channel, loss, warehouse);
  await demo.hold({ path: urls.legacyWebsocketStatus, recorder: server.id });
  await cut(demo);
  await expect.poll(() => told.heard.length).toBeGreaterThan(0);
  // Leaves while the recorder's answer is still held. News goes to whoever is in the topic's list
  // when it arrives, not when it was asked for. That `kept` hears it shows that the answer did
  // arrive.
  await channel.unsubscribe(left.subscription);
  await demo.release(urls.legacyWebsocketStatus);
  await expect.poll(() => kept.heard.length).toBeGreaterThan(0);
  expect(left.heard).toEqual([]);
});

test.each([
  {
    topic: 'loss',
    request: urls.legacyWebsocketStatus,
    args: [mainGate, true],
    isMeant: (id: unknown) => id === mainGate,
  },
  {
    topic: 'triggers',
    request: urls.trigger,
    args: [1, 'Siren', 1],
    // Compared as text, so an id of 1 counts whether it comes as a number or as a string.
    isMeant: ({ id }: { id: unknown }) => `${id}` === '1',
  },
  {
    topic: 'securityIntegrationSensorStatus',
    request: { path: urls.securityIntegrationsDeviceSensors, device: deviceIds.yardGates },
    args: [{ deviceId: deviceIds.yardGates, sensorId: sensorIds.mainGateLock }],
    isMeant: ({ sensorId }: { sensorId: unknown }) => sensorId === sensorIds.mainGateLock,
  },
  { topic: 'plugins', request: urls.serverPlugins, args: [[{ name: 'Siren' }]], isMeant: () => true },
] as const)(
  'what the socket tells of $topic after a cut is told once, and no older answer takes it back',
  async ({ topic, request, args, isMeant }) => {
    const { demo, server, channel } = await startConnected();
    const { heard } = await follow(channel, pubSubTopic[topic], server);
    const next = await follow(channel, pubSubTopic.users, server);
    // Must come before the cut, since the new connection itself sets off the request that is to be
    // seized. The publication then overtakes the answer, which is released only after the
    // subscriber has heard it.
    await demo.seizeOne(request);
    await cut(demo);
    const path = typeof request === 'string' ? request : request.path;
    await expect.poll(async () => (await demo.requests(path)).length).toBeGreaterThan(0);
    const ofMeant = () => heard.filter(([first]) => isMeant(first as never));
    await demo.publish(topic, args);
    await expect.poll(ofMeant).toHaveLength(1);
    await demo.release(request);
    // Nothing is published for `users`, so what this follower hears is news fetched after the cut.
    // It marks the time at which a repeated telling would show up in the count below.
    await expect.poll(() => next.heard).toHaveLength(1);
    expect(ofMeant()).toHaveLength(1);
  },
);

test('whoever waits for a confirmation is answered when the connection is cut', async () => {
  const { demo, server, channel } = await startConnected();
  const { subscription } = await follow(channel, motion, server);
  await demo.setBroker({ holdsConfirmations: true });
  // Both start without being awaited, as neither can be confirmed. The poll below sees `motion`
  // gone and `loss` held, so both requests have reached the broker before the cut. The cut rejects
  // the subscribe request, but resolves the unsubscribe request, because a lost connection ends
  // the subscription just as well.
  const answers = Promise.allSettled([follow(channel, loss, server), channel.unsubscribe(subscription)]);
  await expect.poll(() => topicsHeld(demo)).toEqual([`loss.${server.id}`]);
  await demo.cutBroker();
  expect(await answers).toMatchObject([
    { reason: { errorCode: errors.connectionLost, topic: loss, server } },
    { value: { isActive: false } },
  ]);
});

test('a subscription that is confirmed too late for its caller is ended', async () => {
  const { demo, server, channel } = await startConnected();
  await demo.setBroker({ holdsConfirmations: true });
  limitPatience(200);
  await expect(follow(channel, motion, server)).rejects.toMatchObject({ errorCode: errors.sendFailed });
  // The caller has given up after 200 milliseconds, yet the broker holds the topic, and the
  // channel knows no id by which to end it. It keeps the request as a late one. When the
  // confirmation finally brings the id, the channel answers it with an unsubscribe.
  await expect.poll(() => topicsHeld(demo)).toHaveLength(1);
  await demo.setBroker({ holdsConfirmations: false });
  await expect.poll(() => topicsHeld(demo)).toEqual([]);
});

test('a topic that a subscriber leaves while another one comes stays', async () => {
  const { demo, server, channel } = await startConnected();
  const leaving = await follow(channel, motion, server);
  // Deliberately not awaited: the topic's only confirmed subscriber leaves while this request is
  // open. The pending request counts as wanting the topic, so no unsubscribe is sent that would
  // end the newcomer's subscription too.
  const coming = follow(channel, motion, server);
  await channel.unsubscribe(leaving.subscription);
  const { heard } = await coming;
  await demo.publish('motion', [771, true]);
  await expect.poll(() => heard).toEqual([[771, true]]);
});

test('a broker that accepts and closes at once is called ever less often', async () => {
  const { demo, connect } = await startChannel();
  await demo.setBroker({ closesAtOnce: true });
  await connect();
  // Each attempt does open a socket, so the count can reach 3 only if opening alone doesn't reset
  // it. The channel confirms a connection when it has read a message, and none comes here.
  await expect.poll(logLines).toContainEqual(expect.stringMatching(/^Reconnect attempts: 3/));
});

test('what cannot be done is refused, each time for its reason', async () => {
  const { demo, service, server, channel, connect } = await startChannel();
  // A promise that is fulfilled after all gives its own value instead of a code, so the comparison
  // fails then as well.
  const refusalOf = (promise: Promise<unknown>) => promise.catch(({ errorCode }) => errorCode);
  const subscribe = (topic?: typeof motion, to = server) => refusalOf(channel.subscribe(topic, to, () => {}));
  expect(await subscribe(motion)).toBe(errors.disabled);
  await connect();
  const closed = new KZWEB2.Server(service, 'North Gate', '1', true);
  expect(await subscribe(undefined)).toBe(errors.unknownTopic);
  expect(await subscribe(motion, closed)).toBe(errors.loginRequired);

  const { subscription } = await follow(channel, motion, server);
  const { topic } = subscription;
  // Uses the topic of a live subscription, since the topic is looked up before the id. With an
  // unused topic the refusal would be `unknownTopic`.
  const unknown = new KZWEB2.Subscription('never given', server, topic);
  expect(await refusalOf(channel.unsubscribe(unknown))).toBe(errors.unknownSubscription);
  await demo.setOffline(true);
  await expect.poll(() => subscribe(motion)).toBe(errors.connectionLost);
  expect(await refusalOf(channel.unsubscribe(subscription))).toBe(errors.connectionLost);

  channel.close();
  // Closing has emptied the list of topics, so the same subscription that was refused for the lost
  // connection is now refused for its topic.
  expect(await refusalOf(channel.unsubscribe(subscription))).toBe(errors.unknownTopic);
  expect([subscription.isActive, await subscribe(motion)]).toEqual([false, errors.disabled]);
});

test('a second connection takes the place of the first, with its subscriptions', async () => {
  const { demo, server, channel, connect } = await startChannel();
  await connect();
  const { heard } = await follow(channel, motion, server);
  // Connecting again closes the first socket but keeps the topics, which are renewed when the
  // second one opens. The follower needn't subscribe anew.
  expect(await connect()).toBe(KZWEB2.connectionEvent.open);
  await expect.poll(() => openSockets(demo)).toHaveLength(1);
  await expect.poll(() => topicsHeld(demo)).toHaveLength(1);
  await demo.publish('motion', [NO_CAMERA, true]);
  await expect.poll(() => heard).toContainEqual([NO_CAMERA, true]);
  channel.close();
  await expect.poll(() => openSockets(demo)).toEqual([]);
});

test('a socket that never opens is given up, and its caller hears of it', async () => {
  const { demo, channel, config } = await startChannel();
  await demo.setOffline(true);
  // Offline from the start, the socket can't open, so the first event to reach the callback must
  // be the one for the 300 milliseconds running out.
  const event = new Promise((resolve) => channel.init(resolve, config, 300));
  expect(await event).toBe(KZWEB2.connectionEvent.timedOut);
});

test('no log line tells a session', async () => {
  const { demo, server, channel } = await startConnected();
  const session = server.withSession('0xsecret');
  limitPatience(100);
  await follow(channel, motion, session).catch(() => {});
  // Text instead of a binary frame can't be read and is logged. The log gets only the name of the
  // error, because its message might quote the session.
  await demo.sendFromBroker(`motion.${session.sessionId}`);
  await cut(demo);
  expect(logLines().join()).not.toContain(session.sessionId);
});
