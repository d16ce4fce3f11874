import { User } from '../admin/User';
import { SecurityIntegrationsDevice, Trigger } from '../events';
import { readDevice } from '../events/readDevice';
import { readSensor, type SensorReply } from '../events/readSensor';
import type { ItemId } from '../ItemId';
import { log } from '../Logging';
import { type GroupRecord, readPermissions, readUserGroup } from '../permissions/readPermissions';
import { listOf } from '../request/call';
import { Server } from '../Server';
import { type CameraReply, responseToCameraInstance } from '../server/cameras';
import { type DeviceConfigReply, readDeviceConfig } from '../server/deviceConfigurations';
import { processServerDetails } from '../server/ServerDetailInfo';
import { readPlugin, readUsage } from '../server/systemInfo';
import type { ServerElement } from '../service/ServerList';
import { IETF2Date } from '../util/dates';
import { type ListedAssociation, publishAssociations } from './publishAssociations';
import { readOsd } from './readOsd';
import type { Publication, Topic } from './Subscription';
import { type TopicTable, topicNameOf } from './topicTable';

/** What the web service publishes: its arguments, and the picture of a video topic. */
export type PublishedData = { args: never; blob?: Uint8Array<ArrayBuffer> };

type UserReply = { name?: string; groupName?: string; accountType?: number; isOrphaned?: boolean };

/** Makes what the subscribers hear, each element for one call. A topic that isn't here says it as it comes. */
type Reader = (args: never, server: Server, blob: Uint8Array<ArrayBuffer>) => Publication[];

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

/** A list that must be there: an empty one in its place would say that all are gone. */
function presentListOf<Element>(list: readonly Element[] | undefined): readonly Element[] {
  if (!Array.isArray(list)) throw new TypeError('a list was expected');
  return list;
}

/** For a topic that tells a whole list. */
const listing =
  <Element, Item>(read: (element: Element, recorder: Server) => Item): Reader =>
  ([list]: [Element[]], recorder) => [[presentListOf(list).map((element) => read(element, recorder))]];

const readers: Readonly<Record<string, Reader>> = {
  server: ([entry]: [ServerElement], subscribed) => [[readServer(entry, subscribed)]],
  devices: listing((device: DeviceConfigReply, recorder) =>
    readDeviceConfig({ ...device, ...untold.ofDevice }, recorder),
  ),
  cameraOsd: listing(readOsd),
  users: listing(
    ({ name, groupName, accountType, isOrphaned }: UserReply, recorder) =>
      new User(recorder, name, groupName, accountType, isOrphaned),
  ),
  userGroups: listing((group: GroupRecord) => readUserGroup({ ...group, ...untold.ofGroup })),
  cameras: listing((camera: CameraReply, recorder) =>
    // Unlike in the list of cameras, one without a state has no video.
    responseToCameraInstance({ state: 1, ...camera, ...untold.ofCamera }, recorder),
  ),
  activeUsers: listing(readUsage),
  triggers: ([id, name, state]: [ItemId, string, number], recorder) => [
    [new Trigger(recorder, id, name, state)],
  ],
  plugins: listing(readPlugin),
  securityIntegrationDevices: listing(readDevice),
  securityIntegrationSensors: ([deviceId, list]: [ItemId, SensorReply[]], recorder) => {
    // The subscriber has the device, by its id, and with its log-in.
    const device = new SecurityIntegrationsDevice(recorder, deviceId);
    const sensors = presentListOf(list).map((sensor) =>
      Object.assign(readSensor(sensor, device), { device: null }),
    );
    return [[deviceId, sensors]];
  },
  securityIntegrationSensorStatus: ([status]: [object], recorder) => [[{ server: recorder, ...status }]],
  associations: ([list]: [ListedAssociation[]], recorder) =>
    publishAssociations(presentListOf(list), recorder),
  videoJPEG: ([cameraId, time, flags]: [ItemId, string, number], _, blob) => [
    [`${cameraId}`, new Blob([blob], { type: 'image/jpeg' }), IETF2Date(time), flags],
  ],
  videoH264: ([cameraId, isKeyFrame, time, flags]: [ItemId, boolean, string, number], _, blob) => [
    [`${cameraId}`, blob, isKeyFrame, IETF2Date(time), flags],
  ],
} satisfies TopicTable<Reader>;

/** What is published on a topic, as its subscribers get it. What can't be read reaches nobody. */
export function readPublications(
  topic: Topic,
  data: PublishedData | undefined,
  recorder: Server,
): Publication[] {
  try {
    const args = listOf<unknown>(data?.args);
    if (!data || args.length === 0) throw new TypeError('arguments were expected');
    const read = readers[topicNameOf(topic)];
    return read ? read(data.args, recorder, data.blob ?? new Uint8Array()) : [args];
  } catch (error) {
    log('A publication could not be read:', topic.rawTopicStr, error instanceof Error && error.name);
    return [];
  }
}

/** A new record: the subscriber's own one has its log-in, which no publication may touch. */
function readServer(entry: ServerElement, { service, sessionId }: Server): Server {
  const group = readPermissions(entry);
  const needsLogin = entry.login === true;
  const id = entry.id === undefined ? undefined : `${entry.id}`;
  const server = new Server(service, entry.name, id, needsLogin, sessionId);
  server.detailInfo = processServerDetails(entry) ?? null;
  if (needsLogin) server.setUserGroup(group);
  else server.setPassthroughGroup(group);
  return server;
}
