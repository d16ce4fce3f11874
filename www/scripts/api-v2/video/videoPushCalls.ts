import { VideoPushApplications, VideoPushMessageTypes } from '../head/mediaTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { log } from '../Logging';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, confirmed, listOf } from '../request/call';
import { callOwner } from '../request/callOwner';
import { countOf, countsOf, nameOf, recordsOf } from '../request/damagedReply';
import { encode } from '../request/Request';
import type { Server } from '../Server';
import { findById, sessionsOf } from '../server/find';
import { readPushedContent } from './readPushedContent';
import type { VideoPush } from './VideoPush';
import { VideoPushMessage, VideoPushMessageStatus } from './VideoPushMessage';
import { VideoPushTarget } from './VideoPushTarget';

const NO_GUID = new ResponseStatus(false, 'GUID not specified for client.');

/** The recorders with some ids, in the order in which the application knows them. */
const withIds = (servers: readonly Server[], ids: readonly ItemId[] | undefined): Server[] => {
  const wanted = Array.isArray(ids) ? ids.map(nameOf) : [];
  return servers.filter(({ id }) => wanted.includes(id));
};

type TargetReply = {
  id: ItemId;
  name?: string;
  /** The ids of recorders, in spite of the name. */
  sessionIds?: ItemId[];
  capabilities?: number[];
  maxPanels?: number;
};

export function getTargets(
  client: VideoPush,
  callback: Callback<[targets: VideoPushTarget[]]>,
  servers: readonly Server[],
): void {
  const read = ({ targets }: { targets?: TargetReply[] }): [VideoPushTarget[]] => [
    recordsOf(listOf(targets))
      // A registration may have been under way together with this request.
      .filter(({ id }) => client.id === '' || nameOf(id) !== client.id)
      .map(({ id, name, sessionIds, capabilities, maxPanels }) => {
        const reached = withIds(servers, sessionIds);
        return new VideoPushTarget(
          nameOf(id),
          nameOf(name),
          reached,
          countsOf(capabilities),
          countOf(maxPanels),
        );
      }),
  ];
  callOwner(servers[0]?.service, { path: urls.videopush, data: { s: sessionsOf(servers) } }, callback, read);
}

export function updateClient(
  client: VideoPush,
  callback: Callback<[guid: string]>,
  display: VideoPushTarget,
  applicationType: number,
  outlivesPage: boolean,
): void {
  const { name, servers, capabilities, maxPanels } = display;
  const data = {
    s: sessionsOf(servers),
    name,
    maxPanels,
    capabilities,
    ...(applicationType === VideoPushApplications.mobile && { mobile: 1 }),
    ...(client.guid && { guid: client.guid }),
  };
  const request = { path: urls.videopush, method: 'POST', data, outlivesPage } as const;
  const read = confirmed(({ target }: { target: { guid?: string; id: ItemId } }): [string] => {
    const [id, guid] = [nameOf(target.id), nameOf(target.guid) || client.guid];
    if (!id || !guid) throw new TypeError('an id was expected');
    client.guid = guid;
    client.id = id;
    client.registration = display;
    return [client.guid];
  });
  callOwner(servers[0]?.service, request, callback, read);
}

export function sendMessage(
  { guid }: VideoPush,
  callback: Callback<[message: VideoPushMessage]>,
  message: VideoPushMessage,
): void {
  const { target, type } = message;
  const [server] = target?.servers ?? [];
  if (!guid || !target || !server) {
    callback(guid ? new ResponseStatus(false, 'No servers match the push target.') : NO_GUID);
    return;
  }
  const data = {
    s: sessionsOf(target.servers),
    targetId: target.id,
    type,
    content: message.generateContent(),
  };
  const request = { path: `${urls.videopush}/${encode(guid)}`, method: 'POST', data } as const;
  const read = confirmed(({ messageId }: { messageId: ItemId }): [VideoPushMessage] => {
    const id = nameOf(messageId);
    if (!id) throw new TypeError('an id was expected'); // nobody could ask what has become of it
    message.messageId = id;
    return [message];
  });
  callOwner(server.service, request, callback, read);
}

type MessageReply = { type: number; sender?: string; content: unknown };

export function checkMessages(
  client: VideoPush,
  callback: Callback<[messages: VideoPushMessage[]]>,
  servers: readonly Server[],
): void {
  if (!client.guid) {
    callback(NO_GUID);
    return;
  }
  const read = ({ events }: { events?: MessageReply[] }): [VideoPushMessage[]] => {
    const { name, servers: registered, capabilities, maxPanels } = client.registration;
    const target = new VideoPushTarget('', name, registered, capabilities, maxPanels);
    return [recordsOf(listOf(events)).flatMap((event) => readMessage(event, target, servers) ?? [])];
  };
  const request = { path: `${urls.videopush}/${encode(client.guid)}`, data: { s: sessionsOf(servers) } };
  callOwner(servers[0]?.service, request, callback, read, { tellsRefusal: true });
}

/** A message is handed out once. So one that can't be read must not cost those beside it. */
function readMessage(
  { type: sentType, sender, content }: MessageReply,
  target: VideoPushTarget,
  servers: readonly Server[],
): VideoPushMessage | undefined {
  try {
    const type = countOf(sentType, VideoPushMessageTypes.invalid);
    const pushed = readPushedContent(type, content, servers);
    const message = new VideoPushMessage(target, nameOf(sender), pushed.content, pushed.folders);
    return Object.assign(message, { type });
  } catch (error) {
    log('A pushed message could not be read.', error instanceof Error ? error.name : typeof error);
    return undefined;
  }
}

type StatusReply = { status?: string; applied?: ItemId[] };

export function getMessageStatus(
  { target, messageId }: VideoPushMessage,
  callback: Callback<[status: VideoPushMessageStatus]>,
  timeout?: number,
): void {
  const servers = target?.servers ?? [];
  const read = ({ status, applied }: StatusReply): [VideoPushMessageStatus] => {
    const appliedServers = listOf(applied).flatMap((id) => findById(servers, nameOf(id)) ?? []);
    return [new VideoPushMessageStatus(nameOf(status), appliedServers)];
  };
  const path = `${urls.videopushMessage}/${encode(messageId)}`;
  const request = { path, data: { s: sessionsOf(servers) }, timeout };
  callOwner(servers[0]?.service, request, callback, read, { tellsRefusal: true });
}
