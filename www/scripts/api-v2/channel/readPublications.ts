import { User } from '../admin/User';
import { SecurityIntegrationsDevice, Trigger } from '../events';
import { deviceRecord, readDevice } from '../events/readDevice';
import { readSensor, sensorRecord, sensorStatusRecord } from '../events/readSensor';
import type { ItemId } from '../ItemId';
import { log } from '../Logging';
import { groupRecord, readPermissions, readUserGroup } from '../permissions/readPermissions';
import {
  flagOf,
  idOf,
  listOf,
  needed,
  numberOf,
  type Reader,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import { Server } from '../Server';
import { cameraOf, readCamera } from '../server/cameras';
import { deviceConfigRecord, readDeviceConfig } from '../server/deviceConfigurations';
import { processServerDetails } from '../server/ServerDetailInfo';
import { pluginRecord, readPlugin, readUsage, usageRecord } from '../server/systemInfo';
import { userRecord } from '../server/users';
import { IETF2Date } from '../util/dates';
import { cameraOsdRecord } from './cameraOsdRecord';
import { listedAssociationRecord, publishAssociations } from './publishAssociations';
import type { Publication, Topic } from './Subscription';
import { type TopicTable, topicNameOf } from './topicTable';

/** What the web service publishes: its arguments, and the picture of a video topic. */
export type PublishedData = { args: never; blob?: Uint8Array<ArrayBuffer> };

/** Makes what the subscribers hear, each element for one call. A topic that isn't here says it as it comes. */
type TopicReader = (args: never, server: Server, blob: Uint8Array<ArrayBuffer>) => Publication[];

/** What publications don't tell, whatever they have under these names: only the answer to a request does. */
const untold = {
  ofDevice: { videoStandard: undefined, connectionProtocol: undefined },
  ofCamera: {
    parentId: undefined,
    rotation: undefined,
    streamFormats: undefined,
    isSearchOnly: undefined,
    isRVWConfigured: undefined,
    isRVWOverride: undefined,
  },
  ofGroup: { managed: undefined },
};

/** For a topic that tells a whole list. An empty one in place of none would say that all are gone. */
const listing =
  <Details, Item>(record: Reader<Details>, read: (details: Details, recorder: Server) => Item): TopicReader =>
  ([list]: [unknown], recorder) => [
    [needed(listOf(record))(list, 'list').map((details) => read(details, recorder))],
  ];

const readers: Readonly<Record<string, TopicReader>> = {
  server: ([entry]: [Sent], subscribed) => [[readServer(entry, subscribed)]],
  devices: listing(deviceConfigRecord, (device, recorder) =>
    readDeviceConfig({ ...device, ...untold.ofDevice }, recorder),
  ),
  cameraOsd: listing(cameraOsdRecord, (osd) => osd),
  users: listing(
    userRecord,
    ({ name, groupName, accountType, isOrphaned }, recorder) =>
      new User(recorder, name, groupName, accountType, isOrphaned),
  ),
  userGroups: listing(groupRecord, (group) => readUserGroup({ ...group, ...untold.ofGroup })),
  cameras: listing(cameraOf, (camera, recorder) =>
    // Unlike in the list of cameras, one without a state has no video.
    readCamera({ ...camera, ...untold.ofCamera, state: camera.state ?? 1 }, recorder),
  ),
  activeUsers: listing(usageRecord, readUsage),
  triggers: ([id, name, state]: unknown[], recorder) => [
    [new Trigger(recorder, needed(idOf)(id, 'id'), textOf(name), numberOf(state))],
  ],
  plugins: listing(pluginRecord, readPlugin),
  securityIntegrationDevices: listing(deviceRecord, readDevice),
  securityIntegrationSensors: ([deviceId, list]: [ItemId, unknown], recorder) => {
    // The subscriber has the device, by its id, and with its log-in.
    const device = new SecurityIntegrationsDevice(recorder, deviceId);
    const sensors = needed(listOf(sensorRecord))(list).map((sensor) =>
      Object.assign(readSensor(sensor, device), { device: null }),
    );
    return [[deviceId, sensors]];
  },
  securityIntegrationSensorStatus: ([status]: [unknown], recorder) => [
    [{ server: recorder, ...needed(sensorStatusRecord)(status, 'status') }],
  ],
  associations: ([list]: [unknown], recorder) =>
    publishAssociations(needed(listOf(listedAssociationRecord))(list), recorder),
  videoJPEG: ([cameraId, time, flags]: [ItemId, string, number], _, blob) => [
    [`${cameraId}`, new Blob([blob], { type: 'image/jpeg' }), IETF2Date(time), flags],
  ],
  videoH264: ([cameraId, isKeyFrame, time, flags]: [ItemId, boolean, string, number], _, blob) => [
    [`${cameraId}`, blob, isKeyFrame, IETF2Date(time), flags],
  ],
} satisfies TopicTable<TopicReader>;

/** What is published on a topic, as its subscribers get it. What can't be read reaches nobody. */
export function readPublications(
  topic: Topic,
  data: PublishedData | undefined,
  recorder: Server,
): Publication[] {
  try {
    const args: unknown = data?.args;
    if (!data || !Array.isArray(args) || args.length === 0) throw new TypeError('arguments were expected');
    const read = readers[topicNameOf(topic)];
    return read ? read(data.args, recorder, data.blob ?? new Uint8Array()) : [args];
  } catch (error) {
    log('A publication could not be read:', topic.rawTopicStr, error instanceof Error && error.name);
    return [];
  }
}

const serverRecord = recordOf({ id: textOf, name: textOf, login: flagOf });

/** A new record: the subscriber's own one has its log-in, which no publication may touch. */
function readServer(entry: Sent, { service, sessionId }: Server): Server {
  const { id, name, login = false } = needed(serverRecord)(entry, 'server');
  const server = new Server(service, name, id, login, sessionId);
  server.detailInfo = processServerDetails(entry) ?? null;
  const group = readPermissions(entry);
  if (login) server.setUserGroup(group);
  else server.setPassthroughGroup(group);
  return server;
}
