/*
 * Asks a recorder for what the less common topics tell, and publishes it in the form that the
 * socket's subscribers get. Most entries tell everything in each round; the two connection topics
 * compare with the baseline of the round before and tell only changes. Sensors take two steps,
 * first the devices and then the sensors of each. A failed request rejects the poll, except where
 * a single device fails to give its sensors.
 */
import type { DeviceConfig } from '../admin';
import type { SecurityIntegrationsDevice, SecurityIntegrationsDeviceSensor } from '../events';
import { urls } from '../head/urls';
import { Date2IETF } from '../util/dates';
import { Camera } from '../video';
import {
  askForList,
  askPath,
  logFailedPoll,
  type Poll,
  publishAll,
  publishChanges,
  resultsOf,
} from './polls';
import { listedAssociationRecord, publishAssociations } from './publishAssociations';
import type { Publication } from './Subscription';
import type { TopicTable } from './topicTable';

/** Each device is published as soon as it has answered, and none keeps the others waiting. */
const publishSensors =
  (
    toPublications: (
      device: SecurityIntegrationsDevice,
      sensors: readonly SecurityIntegrationsDeviceSensor[],
    ) => Publication[],
  ): Poll =>
  async ({ rawTopic, server, questions }, publish) => {
    const publishDevice = async (device: SecurityIntegrationsDevice) => {
      // Caught for each device, since one rejection would make `Promise.all` reject the whole
      // poll. A failure to list the devices is outside and still does so.
      try {
        const sensors = await askForList<SecurityIntegrationsDeviceSensor>((callback) =>
          device.getSensors(callback),
        );
        for (const publication of toPublications(device, sensors)) publish(...publication);
      } catch {
        logFailedPoll(rawTopic);
      }
    };
    await Promise.all((await questions.listDevices(server)).map(publishDevice));
  };

/**
 * One function can serve two topics because it holds no state: the baseline comes in with each
 * call. If device 5 had `true` and now has `false`, `(5, false)` is published. A device new to the
 * list is told too, but one that has gone is not.
 */
const publishConnections = publishChanges<DeviceConfig>(
  ({ configuration }) => askForList((callback) => configuration.getDevicesConfiguration(callback)),
  ({ connectionStatus }) => connectionStatus,
  ({ id, connectionStatus }) => [id, connectionStatus],
);

/** The polls for topics to which few subscribe, and nobody at the start. */
export const rarePolls: Readonly<Record<string, Poll>> = {
  users: publishAll((server, callback) => server.getUsers(callback)),
  userGroups: publishAll((server, callback) => server.getUserGroups(callback)),
  cameras: publishAll((server, callback) => server.getCameras(callback)),
  activeUsers: publishAll((server, callback) => server.getSystemUsageInfo(callback)),
  plugins: publishAll((server, callback) => server.getSystemPluginInfo(callback)),

  deviceConnection: publishConnections,
  cameraConnection: publishConnections,

  // The first id may be a `Camera` or just its id, and a camera is made for the latter. Either way
  // the id published is the camera's own.
  avgFrameSize: async ({ server, ids: [item] }, publish) => {
    const camera = item instanceof Camera ? item : new Camera(server, `${item}`);
    const [size] = await resultsOf((callback) => camera.config.getAverageFrameSize(callback));
    publish(camera.id, size);
  },

  // One call with the whole list, even an empty one.
  securityIntegrationDevices: async ({ server, questions }, publish) => {
    publish(await questions.listDevices(server));
  },

  securityIntegrationSensors: publishSensors(({ id }, sensors) =>
    sensors.length > 0 ? [[id, sensors]] : [],
  ),

  securityIntegrationSensorStatus: publishSensors(({ server, id }, sensors) =>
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

  // One call for each device in every round, changed or not, unlike `deviceConnection`.
  securityIntegrationDeviceConnection: async ({ server, questions }, publish) => {
    for (const { id, connectionStatus } of await questions.listDevices(server)) publish(id, connectionStatus);
  },

  associations: async ({ server }, publish) => {
    // The list is read in full before anything is published. Entries for cameras 7, 3 and 7 then
    // give two calls: camera 3, and the later entry of 7.
    const list = await askPath(server, urls.associations, 'associations', listedAssociationRecord);
    for (const publication of publishAssociations(list, server)) publish(...publication);
  },
} satisfies TopicTable<Poll>;
