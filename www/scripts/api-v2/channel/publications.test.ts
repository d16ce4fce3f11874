/*
 * Runs the demo depot with a socket channel and a polling handler side by side, and checks that
 * subscribers hear the same from both. A test follows a topic on one or both, publishes or changes
 * something in the demo, then compares what was heard: a list of calls, each a list of arguments.
 * Polling moves on by a clock that the tests stop and advance themselves, so waits for it go
 * through `pollUntil`, while waits for the socket use plain `expect.poll`.
 */
import { expect, onTestFinished, test } from 'vitest';
import { cameraIds } from '../../../../demo/site/depot/cameras';
import { deviceIds, sensorIds } from '../../../../demo/site/depot/securityDevices';
import { follow, startChannel } from '../../../../test/browser/channel';
import { passTime, stopClock } from '../../../../test/browser/stopClock';
import * as KZWEB2 from '..';

const { pubSubTopic, urls } = KZWEB2;

/** The depot, with both kinds of channel side by side. */
async function startBoth() {
  // The socket is connected before the polling handler exists. That handler is made here and not
  // by `startChannel`, so it is closed here when the test ends.
  const { service, connect, ...started } = await startChannel();
  await connect();
  const polling = new KZWEB2.LegacyWebSocketHandler(service);
  onTestFinished(() => polling.close());
  return { ...started, polling };
}

/** Lets the cycles of polling follow one another. */
const pollUntil = (read: () => unknown) =>
  expect.poll(() => {
    // Each retry moves the clock on before it reads, so a condition that needs several cycles is
    // met after several tries.
    passTime(3000);
    return read();
  });

test.each([
  { topic: 'cameraOsd', path: urls.legacyWebsocketCamerasOsd, list: 'camera' },
  { topic: 'activeUsers', path: urls.serverUsers, list: 'users' },
  { topic: 'plugins', path: urls.serverPlugins, list: 'plugins' },
  { topic: 'securityIntegrationDevices', path: urls.securityIntegrationDevices, list: 'devices' },
  { topic: 'associations', path: urls.associations, list: 'associations' },
] as const)('$topic tells the same records over the socket and by polling', async ({ topic, path, list }) => {
  const { demo, server, channel, polling } = await startBoth();
  // The plain answer to the request serves as the publication below, so both sides start from
  // identical records and a difference can only come from how they are read.
  const reply = await (await fetch(`${demo.url}${path}?s=${server.id}&output=json`)).json();
  stopClock();
  const polled = await follow(polling, pubSubTopic[topic], server);
  const published = await follow(channel, pubSubTopic[topic], server);

  // The outer array holds the arguments of the publication, and its one argument is the whole
  // list.
  await demo.publish(topic, [reply[list]]);

  await expect.poll(() => published.heard.length).toBeGreaterThan(0);
  // Associations come as one call for each camera, so the count may be above one. Polling repeats
  // its calls in every cycle, which is why only the first `count` of them are compared.
  const count = published.heard.length;
  await pollUntil(() => polled.heard.length).toBeGreaterThanOrEqual(count);
  expect(published.heard).toEqual(polled.heard.slice(0, count));
});

test('of devices, cameras, users and groups, publications tell less than the answers to requests', async () => {
  const { demo, server, channel } = await startBoth();
  const [devices, cameras, users, groups] = [
    await follow(channel, pubSubTopic.devices, server),
    await follow(channel, pubSubTopic.cameras, server),
    await follow(channel, pubSubTopic.users, server),
    await follow(channel, pubSubTopic.userGroups, server),
  ];
  const name = 'Main Gate';
  const camera = { cameraId: 5, parentCameraId: 5, isPrimary: true };
  const reached = { host: '10.20.0.5', port: 80, enabled: 1, isConnected: true };
  // These two are sent, but `readPublications` sets them to undefined, so the expected device
  // below has neither. The same goes for the camera's `parentId` and `rotation`, and for `managed`
  // of the group, which is heard as `isManaged: false`.
  const untold = { videoStandard: 2, connectionProtocol: 3 };
  await demo.publish('devices', [[{ id: 5, name, ...reached, cameras: [camera], ...untold }]]);
  await demo.publish('cameras', [[{ p: 3, i: 1, d: 2, name, disabled: 0, parentId: 771, rotation: 90 }]]);
  await demo.publish('users', [[{ name: 'kim', groupName: 'Operators', managed: true }]]);
  await demo.publish('userGroups', [[{ name: 'Contractors', managed: true }]]);
  const device = Object.assign(new KZWEB2.DeviceConfig(5, name, '10.20.0.5', 80), {
    enabled: true,
    connectionStatus: true,
    cameraInfo: [new KZWEB2.DeviceConfigCameraInfo('5', '5', '', true)],
    server,
  });
  // From the outside in, the brackets are the calls heard, the arguments of the one call, and the
  // list that is its argument.
  await expect.poll(() => devices.heard).toEqual([[[device]]]);
  await expect.poll(() => cameras.heard).toEqual([[[new KZWEB2.Camera(server, 515, undefined, name)]]]);
  await expect.poll(() => users.heard).toEqual([[[new KZWEB2.User(server, 'kim', 'Operators')]]]);
  await expect.poll(() => groups.heard).toMatchObject([[[{ name: 'Contractors', isManaged: false }]]]);
});

test('a publication without its list tells nobody that all are gone', async () => {
  const { demo, server, channel } = await startBoth();
  const { heard } = await follow(channel, pubSubTopic.devices, server);
  // Null and an object are no lists, so they reach nobody. The readable list comes last and marks
  // the end: once device 6 is heard, the two before it would have been heard as well.
  for (const list of [null, {}, [{ id: 6 }]]) await demo.publish('devices', [list]);
  await expect.poll(() => heard).toEqual([[[expect.objectContaining({ id: 6 })]]]);
});

test('whatever changes on a recorder is told alike over the socket and by polling', async () => {
  const { demo, server, channel, polling } = await startBoth();
  const gate = cameraIds.mainGate;
  // Gives motion a known start, so that the `true` set later is a change for the polls to find.
  await demo.setCameraStatus(2, gate, { motion: false });
  stopClock();
  const topics = ['triggers', 'motion', 'loss', 'deviceConnection', 'cameraConnection'] as const;
  const followAll = (handler: KZWEB2.SubscriptionHandler) =>
    Promise.all(topics.map((topic) => follow(handler, pubSubTopic[topic], server)));
  const [published, polled] = await Promise.all([followAll(channel), followAll(polling)]);
  // Keeps, for each topic, the first call about the gate or a trigger. Calls about other cameras
  // and later repeats don't count.
  const ofGate = (followed: typeof published) =>
    followed.map(({ heard }) =>
      heard.filter(([first]) => first === gate || first instanceof KZWEB2.Trigger).slice(0, 1),
    );
  // Only who knows how things were can tell what has changed.
  await pollUntil(async () => (await demo.requests(urls.devices)).length).toBeGreaterThanOrEqual(4);

  await demo.setCameraStatus(2, gate, { motion: true, loss: true });
  await demo.setTrigger(2, 1, true);

  // In the order of `topics`. The loss of video also ends the connection, so the last two are
  // heard as false.
  const expected = [
    [[new KZWEB2.Trigger(server, '1', 'Yard Lights', KZWEB2.triggerState.on)]],
    [[gate, true]],
    [[gate, true]],
    [[gate, false]],
    [[gate, false]],
  ];
  await expect.poll(() => ofGate(published)).toEqual(expected);
  await pollUntil(() => ofGate(polled)).toEqual(expected);
});

test('a door is told alike over the socket and by polling', async () => {
  const { demo, server, channel, polling } = await startBoth();
  stopClock();
  const topic = pubSubTopic.securityIntegrationSensorStatus;
  const [published, polled] = [await follow(channel, topic, server), await follow(polling, topic, server)];
  // The first round has been heard before the lock changes, so the new status has to come from a
  // later one.
  await pollUntil(() => polled.heard.length).toBeGreaterThan(0);

  const status = [KZWEB2.securityIntegrationsSensorState.unlocked];
  await demo.setSensor(server.id, deviceIds.yardGates, sensorIds.mainGateLock, { status });

  // This topic tells each sensor in a call of its own, and polling tells all of them every round,
  // so the record is looked for among the calls and not expected alone.
  const record = expect.objectContaining({ server, sensorId: sensorIds.mainGateLock, status });
  await expect.poll(() => published.heard).toContainEqual([record]);
  await pollUntil(() => polled.heard).toContainEqual([record]);
});

test('video comes over the socket alone', async () => {
  const { server, channel, polling } = await startBoth();
  const camera = `${cameraIds.mainGate}`;
  const [jpeg, h264] = await Promise.all([
    follow(channel, pubSubTopic.videoJPEG, server, [camera]),
    follow(channel, pubSubTopic.videoH264, server, [camera]),
  ]);
  // Following a video topic by polling succeeds but brings nothing, since the polls have no entry
  // for it.
  await expect(follow(polling, pubSubTopic.videoJPEG, server, [camera])).resolves.toMatchObject({
    heard: [],
  });

  await expect.poll(() => [jpeg.heard.length, h264.heard.length].every(Boolean)).toBe(true);
  // The camera's id is heard as text, as the reader for video makes it. The empty array lets a
  // missing call fail at the comparison below.
  const [id, image, time, flags] = jpeg.heard[0] ?? [];
  expect([id, time, flags]).toEqual([camera, expect.any(Date), 0]);
  // Decoding the blob shows that it holds a real picture, which its type alone wouldn't.
  const picture = await createImageBitmap(image as Blob);
  expect(picture.width).toBeGreaterThan(600);
  // The order differs from JPEG: the key frame mark comes before the time. The first frame has to
  // be a key frame, as a decoder can't start from one that builds on others.
  const [, frame, isKeyFrame] = h264.heard[0] ?? [];
  expect([isKeyFrame, [...(frame as Uint8Array).slice(0, 4)]]).toEqual([true, [0, 0, 0, 1]]);
});
