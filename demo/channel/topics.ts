/*
 * Turns answers of the web service into the arguments of publications. A `ChannelSocket` calls a
 * topic's function again and again, and compares the result key by key with the one before. Only
 * keys whose arguments differ are published, so the choice of keys decides how much is sent after
 * a change. The first result is just the base for comparing, and a key that disappears publishes
 * nothing.
 */
import type { pubSubTopic } from '../../www/scripts/api-v2/head/channelTypes';
import type { urls } from '../../www/scripts/api-v2/head/urls';
import type { Recorder } from '../site/records';

/** Asks the web service itself, as the subscriber could: so a topic tells what the path tells. */
export type Ask = <Reply>(path: keyof typeof urls, data?: Record<string, string>) => Promise<Reply>;

/** The arguments of each publication that a topic would make now, by what they are about. */
type Told = Record<string, readonly unknown[]>;

/**
 * `Listed<'users'>` is `{ users: unknown[] }`. Nothing checks at run time that an answer has this
 * form.
 */
type Listed<Name extends string, Element = unknown> = Record<Name, Element[]>;

/** A topic that always tells all of it. */
const whole = (told: unknown): Told => ({ all: [told] });

/** A topic that tells each thing by itself. */
const each = <Thing>(
  things: readonly Thing[],
  tell: (thing: Thing) => readonly [id: unknown, ...unknown[]],
) => Object.fromEntries(things.map((thing) => [`${tell(thing)[0]}`, tell(thing)]));

type CameraStatus = { id: number; status: { motion: boolean; loss: boolean } };
type IpDevice = { id: number; isConnected: boolean };
type SecurityDevice = { id: string; connectionStatus: number };
type Sensor = {
  sensorId: number;
  status: number[];
  alarm: number[];
  statusMessage?: string;
  statusTimestamp?: string;
};

/**
 * Serves two topics. A device `{ id: 7, isConnected: false }` becomes `{ '7': [7, false] }`, so
 * one lost connection leads to one publication.
 */
const tellConnections = async (ask: Ask): Promise<Told> =>
  each((await ask<Listed<'devices', IpDevice>>('devices')).devices, ({ id, isConnected }) => [
    id,
    isConnected,
  ]);

/**
 * Asks for the devices first, then for the sensors of all of them at the same time. If one of
 * these requests fails, the whole result fails, and the subscriber's last known state stays.
 */
async function listSensors(ask: Ask): Promise<[device: string, sensors: Sensor[]][]> {
  const { devices } = await ask<Listed<'devices', SecurityDevice>>('securityIntegrationDevices');
  return Promise.all(
    devices.map(async ({ id }): Promise<[string, Sensor[]]> => {
      const reply = await ask<Listed<'sensors', Sensor>>('securityIntegrationsDeviceSensors', { device: id });
      return [id, reply.sensors];
    }),
  );
}

/**
 * The `id` is the middle part of a topic: `771` in `avgFrameSize.771.2`, but empty in `motion.2`.
 */
type Tell = (ask: Ask, recorder: Recorder, id?: string) => Promise<Told>;

/** What each topic tells now; the video topics send their frames instead. */
export const topics: Readonly<Partial<Record<keyof typeof pubSubTopic, Tell>>> = {
  server: async (ask, { id }) => {
    const { list } = await ask<Listed<'list', { id: number }>>('getServerList');
    // The list may hold several servers; the topic is about the visitor's own recorder. If that
    // isn't listed, the argument is `undefined`.
    return whole(list.find((listed) => listed.id === id));
  },
  serverStatus: async (ask) =>
    whole((await ask<Listed<'statuses', { serverStatus: number }>>('status')).statuses[0]?.serverStatus),
  devices: async (ask) => whole((await ask<Listed<'devices'>>('devices')).devices),
  cameraOsd: async (ask) => whole((await ask<Listed<'camera'>>('legacyWebsocketCamerasOsd')).camera),
  users: async (ask) => whole((await ask<Listed<'users'>>('users')).users),
  userGroups: async (ask) => whole((await ask<Listed<'groups'>>('userGroups')).groups),
  cameras: async (ask) => whole((await ask<Listed<'Cameras'>>('getCameraList')).Cameras),
  activeUsers: async (ask) => whole((await ask<Listed<'users'>>('serverUsers')).users),
  plugins: async (ask) => whole((await ask<Listed<'plugins'>>('serverPlugins')).plugins),
  associations: async (ask) => whole((await ask<Listed<'associations'>>('associations')).associations),

  triggers: async (ask) => {
    type Trigger = { id: string; name: string; state: number };
    const { Triggers } = await ask<Listed<'Triggers', Trigger>>('trigger');
    return each(Triggers, ({ id, name, state }) => [id, name, state]);
  },
  // A camera 2 with motion and no loss gives `{ '2': [2, true] }`. A change of `loss` alone leaves
  // this equal and publishes nothing here.
  motion: async (ask) => {
    const { camera } = await ask<Listed<'camera', CameraStatus>>('legacyWebsocketStatus');
    return each(camera, ({ id, status }) => [id, status.motion]);
  },
  loss: async (ask) => {
    const { camera } = await ask<Listed<'camera', CameraStatus>>('legacyWebsocketStatus');
    return each(camera, ({ id, status }) => [id, status.loss]);
  },
  deviceConnection: tellConnections,
  cameraConnection: tellConnections,
  avgFrameSize: async (ask, _recorder, id = '') => {
    const { camera } = await ask<{ camera: { averageFrameSize: number } }>('camera', { camera: id });
    // Two arguments side by side, the id still as text; `whole` would make a single argument of
    // them.
    return { all: [id, camera.averageFrameSize] };
  },

  securityIntegrationDevices: async (ask) =>
    whole((await ask<Listed<'devices'>>('securityIntegrationDevices')).devices),
  // The pairs of device and sensors already are the arguments, so a change in one sensor publishes
  // the full list of its device.
  securityIntegrationSensors: async (ask) => each(await listSensors(ask), (listed) => listed),
  securityIntegrationSensorStatus: async (ask) => {
    // The key joins both ids, as in `a 3` and `b 3`, so that sensors with the same number on two
    // devices don't overwrite each other. Absent texts become empty ones, because JSON would drop
    // `undefined` fields.
    const told = (await listSensors(ask)).flatMap(([deviceId, sensors]) =>
      sensors.map(({ sensorId, status, alarm, statusMessage = '', statusTimestamp = '' }) => [
        `${deviceId} ${sensorId}`,
        [{ deviceId, sensorId, status, alarm, statusMessage, statusTimestamp }],
      ]),
    );
    return Object.fromEntries(told);
  },
  securityIntegrationDeviceConnection: async (ask) => {
    const { devices } = await ask<Listed<'devices', SecurityDevice>>('securityIntegrationDevices');
    // Keyed by device, so that only devices whose status number has changed are published.
    return each(devices, ({ id, connectionStatus }) => [id, connectionStatus]);
  },
};
