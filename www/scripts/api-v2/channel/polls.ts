import type { DeviceConfig } from '../admin';
import type { SecurityIntegrationsDevice, SecurityIntegrationsDeviceSensor, Trigger } from '../events';
import { pubSubTopic } from '../head/channelTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { log } from '../Logging';
import { type Callback, call, listOf } from '../request/call';
import type { Server } from '../Server';
import type { ServerStatus } from '../server/statusRecords';
import { getTriggers } from '../server/triggers';
import { Date2IETF } from '../util/dates';
import { Camera } from '../video';
import { type ListedAssociation, type OsdReply, publishAssociations, readOsd } from './readPublications';
import type { Publication } from './Subscription';

/** What a poll has to go by. */
export type Polled = {
  /** The topic, without ids and session. */
  rawTopic: string;
  server: Server;
  ids: readonly unknown[];
  /** What was last heard of each item, by its id; nothing before the first answer. */
  baseline: ReadonlyMap<string, string> | undefined;
  setBaseline(baseline: ReadonlyMap<string, string>): void;
  /** All recorders of the web service, for which one request is enough. */
  listServers(): Promise<readonly Server[]>;
  /** What the topic of the recorder's security devices has last told, while somebody subscribes to it. */
  knownDevices: readonly SecurityIntegrationsDevice[] | undefined;
  setKnownDevices(devices: readonly SecurityIntegrationsDevice[]): void;
};

/** Asks for what a topic tells, and publishes it. Rejects when there is no answer. */
type Poll = (polled: Polled, publish: (...publication: Publication) => void) => Promise<void>;

/** The results of an operation. */
export const ask = <Results extends readonly unknown[]>(
  operate: (callback: Callback<Results>) => void,
): Promise<Partial<Results>> =>
  new Promise((resolve, reject) =>
    operate((status, ...results) => (status.success ? resolve(results) : reject(status))),
  );

/** For a topic that tells everything each time. */
const publishAll =
  <Result>(operate: (server: Server, callback: Callback<[result: Result]>) => void): Poll =>
  async ({ server }, publish) => {
    const [result] = await ask<[Result]>((callback) => operate(server, callback));
    publish(result);
  };

/** For a topic that tells what is new or has changed, item by item. */
const publishChanges =
  <Item extends { id: ItemId }>(
    operate: (server: Server, callback: Callback<[items: readonly Item[]]>) => void,
    factsOf: (item: Item) => unknown,
    publicationOf: (item: Item) => Publication,
  ): Poll =>
  async (polled, publish) => {
    const { server, baseline } = polled;
    const [items = []] = await ask<[readonly Item[]]>((callback) => operate(server, callback));
    const values = new Map(items.map((item) => [`${item.id}`, JSON.stringify(factsOf(item)) ?? '']));
    polled.setBaseline(values);
    if (!baseline) return;
    for (const item of items) {
      if (baseline.get(`${item.id}`) !== values.get(`${item.id}`)) publish(...publicationOf(item));
    }
  };

type CameraStatus = { id: ItemId; status: { motion?: unknown; loss?: unknown } };

const publishCameraStatus = (flag: 'motion' | 'loss') =>
  publishChanges<CameraStatus>(
    ({ service, sessionId }, callback) =>
      call(
        service,
        { path: urls.legacyWebsocketStatus, data: { s: sessionId } },
        callback,
        ({ camera }: { camera?: CameraStatus[] }) => [listOf(camera)],
        { content: 'camera' },
      ),
    ({ status }) => status[flag],
    ({ id, status }) => [id, status[flag]],
  );

const publishConnections = publishChanges<DeviceConfig>(
  ({ configuration }, callback) => configuration.getDevicesConfiguration(callback),
  ({ connectionStatus }) => connectionStatus,
  ({ id, connectionStatus }) => [id, connectionStatus],
);

const askForDevices = async (server: Server) => {
  const [devices = []] = await ask<[SecurityIntegrationsDevice[]]>((callback) =>
    server.getSecurityIntegrationsDevices(callback),
  );
  return devices;
};

/** Each device is published as soon as it has answered, and none keeps the others waiting. */
const publishSensors =
  (
    toPublications: (
      device: SecurityIntegrationsDevice,
      sensors: readonly SecurityIntegrationsDeviceSensor[],
    ) => Publication[],
  ): Poll =>
  async ({ rawTopic, server, knownDevices }, publish) => {
    const publishDevice = async (device: SecurityIntegrationsDevice) => {
      try {
        const [sensors = []] = await ask<[SecurityIntegrationsDeviceSensor[]]>((callback) =>
          device.getSensors(callback),
        );
        for (const publication of toPublications(device, sensors)) publish(...publication);
      } catch {
        logFailedPoll(rawTopic);
      }
    };
    await Promise.all((knownDevices ?? (await askForDevices(server))).map(publishDevice));
  };

/** Neither the status nor the whole topic, since both may hold the session. */
export const logFailedPoll = (rawTopic: string): void => log('Legacy subscription failed:', rawTopic);

/** Asks for each topic in place of the socket, and publishes the same. Video has none. */
export const polls: Readonly<Record<string, Poll>> = {
  [pubSubTopic.server.rawTopicStr]: async ({ rawTopic, server, listServers }, publish) => {
    const listed = (await listServers()).find(({ id }) => id === server.id);
    if (!listed) log('Target server removed from list:', rawTopic);
    publish(listed);
  },

  [pubSubTopic.serverStatus.rawTopicStr]: async ({ server }, publish) => {
    if (!server.isLoggedIn() && !server.isPassthroughServer()) return;
    const [status] = await ask<[ServerStatus]>((callback) => server.getServerStatus(callback));
    if (status) publish(status.serverStatus);
  },

  [pubSubTopic.devices.rawTopicStr]: publishAll(({ configuration }, callback) =>
    configuration.getDevicesConfiguration(callback),
  ),

  [pubSubTopic.cameraOsd.rawTopicStr]: publishAll(({ service, sessionId }, callback) =>
    call(
      service,
      { path: urls.legacyWebsocketCamerasOsd, data: { s: sessionId } },
      callback,
      ({ camera }: { camera?: OsdReply[] }) => [listOf(camera).map(readOsd)],
      { content: 'camera' },
    ),
  ),

  [pubSubTopic.users.rawTopicStr]: publishAll((server, callback) => server.getUsers(callback)),
  [pubSubTopic.userGroups.rawTopicStr]: publishAll((server, callback) => server.getUserGroups(callback)),
  [pubSubTopic.cameras.rawTopicStr]: publishAll((server, callback) => server.getCameras(callback)),
  [pubSubTopic.activeUsers.rawTopicStr]: publishAll((server, callback) =>
    server.getSystemUsageInfo(callback),
  ),
  [pubSubTopic.plugins.rawTopicStr]: publishAll((server, callback) => server.getSystemPluginInfo(callback)),

  [pubSubTopic.triggers.rawTopicStr]: publishChanges<Trigger>(
    (server, callback) => getTriggers(callback, server),
    ({ state, name }) => [state, name],
    (trigger) => [trigger],
  ),
  [pubSubTopic.motion.rawTopicStr]: publishCameraStatus('motion'),
  [pubSubTopic.loss.rawTopicStr]: publishCameraStatus('loss'),
  [pubSubTopic.deviceConnection.rawTopicStr]: publishConnections,
  [pubSubTopic.cameraConnection.rawTopicStr]: publishConnections,

  [pubSubTopic.avgFrameSize.rawTopicStr]: async ({ server, ids: [item] }, publish) => {
    const camera = item instanceof Camera ? item : new Camera(server, `${item}`);
    const [size] = await ask((callback) => camera.config.getAverageFrameSize(callback));
    publish(camera.id, size);
  },

  [pubSubTopic.securityIntegrationDevices.rawTopicStr]: async ({ server, setKnownDevices }, publish) => {
    const devices = await askForDevices(server);
    setKnownDevices(devices);
    publish(devices);
  },

  [pubSubTopic.securityIntegrationSensors.rawTopicStr]: publishSensors(({ id }, sensors) =>
    sensors.length > 0 ? [[id, sensors]] : [],
  ),

  [pubSubTopic.securityIntegrationSensorStatus.rawTopicStr]: publishSensors(({ server, id }, sensors) =>
    sensors.map((sensor) => [
      {
        server,
        deviceId: id,
        sensorId: sensor.id,
        status: sensor.status,
        alarm: sensor.alarm,
        statusMessage: sensor.statusMessage,
        statusTimestamp: Date2IETF(sensor.statusTimestamp),
      },
    ]),
  ),

  [pubSubTopic.securityIntegrationDeviceConnection.rawTopicStr]: async (
    { server, knownDevices },
    publish,
  ) => {
    for (const { id, connectionStatus } of knownDevices ?? (await askForDevices(server)))
      publish(id, connectionStatus);
  },

  [pubSubTopic.associations.rawTopicStr]: async ({ server }, publish) => {
    const { service, sessionId } = server;
    const [publications = []] = await ask<[Publication[]]>((callback) =>
      call(
        service,
        { path: urls.associations, data: { s: sessionId } },
        callback,
        ({ associations }: { associations?: ListedAssociation[] }) => [
          publishAssociations(listOf(associations), server),
        ],
        { content: 'associations' },
      ),
    );
    for (const publication of publications) publish(...publication);
  },
};
