import { VideoPushApplications } from '../head/mediaTypes';
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, confirmed } from '../request/call';
import { callOwner } from '../request/callOwner';
import { encode } from '../request/Request';
import { idOf, listOf, needed, numberOf, readList, recordOf, type Sent, textOf } from '../request/reading';
import type { Server } from '../Server';
import { findById, sessionsOf } from '../server/find';
import { withoutSilent } from '../server/withoutSilent';
import { readPushedContent } from './readPushedContent';
import type { VideoPush } from './VideoPush';
import { VideoPushMessage, VideoPushMessageStatus } from './VideoPushMessage';
import { VideoPushTarget } from './VideoPushTarget';

const NO_GUID = new ResponseStatus(false, 'GUID not specified for client.');

const targetRecord = recordOf({
  id: needed(textOf),
  name: textOf,
  /** The ids of recorders, in spite of the name. */
  sessionIds: listOf(textOf),
  capabilities: listOf(numberOf),
  maxPanels: numberOf,
});

export function getTargets(
  client: VideoPush,
  callback: Callback<[targets: VideoPushTarget[]]>,
  servers: readonly Server[],
): void {
  const read = (reply: Sent): [VideoPushTarget[]] => [
    readList(reply, 'targets', targetRecord)
      // A registration may have been under way together with this request.
      .filter(({ id }) => client.id === '' || id !== client.id)
      .map(({ id, name, sessionIds, capabilities, maxPanels }) => {
        const reached = servers.filter((server) => sessionIds?.includes(server.id));
        return new VideoPushTarget(id, name, reached, capabilities, maxPanels);
      }),
  ];
  const data = { s: sessionsOf(withoutSilent(servers)) };
  const request = { path: urls.videopush, data, rank: 'detail' } as const;
  callOwner(servers[0]?.service, request, callback, read);
}

const registrationRecord = needed(recordOf({ guid: idOf, id: needed(idOf) }));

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
  const request = { path: urls.videopush, method: 'POST', data, outlivesPage, endsInSilence: true } as const;
  const read = confirmed(({ target }): [string] => {
    const { id, guid = needed(idOf)(client.guid, 'guid') } = registrationRecord(target, 'target');
    client.guid = `${guid}`;
    client.id = `${id}`;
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
    s: sessionsOf(withoutSilent(target.servers)),
    targetId: target.id,
    type,
    content: message.generateContent(),
  };
  const request = { path: `${urls.videopush}/${encode(guid)}`, method: 'POST', data } as const;
  const read = confirmed(({ messageId }): [VideoPushMessage] => {
    // Without one, nobody could ask what has become of the message.
    message.messageId = `${needed(idOf)(messageId, 'messageId')}`;
    return [message];
  });
  callOwner(server.service, request, callback, read);
}

const eventRecord = recordOf({ type: needed(numberOf), sender: textOf, content: (sent) => sent });

export function checkMessages(
  client: VideoPush,
  callback: Callback<[messages: VideoPushMessage[]]>,
  servers: readonly Server[],
  known: readonly Server[],
): void {
  if (!client.guid) {
    callback(NO_GUID);
    return;
  }
  const read = (reply: Sent): [VideoPushMessage[]] => {
    const { name, servers: registered, capabilities, maxPanels } = client.registration;
    const target = new VideoPushTarget('', name, registered, capabilities, maxPanels);
    return [readList(reply, 'events', (event) => readMessage(event, target, known))];
  };
  const path = `${urls.videopush}/${encode(client.guid)}`;
  const request = { path, data: { s: sessionsOf(withoutSilent(servers)) }, endsInSilence: true };
  callOwner(servers[0]?.service, request, callback, read);
}

function readMessage(
  sent: unknown,
  target: VideoPushTarget,
  servers: readonly Server[],
): VideoPushMessage | undefined {
  const event = eventRecord(sent);
  const pushed = event && readPushedContent(event.type, event.content, servers);
  if (!pushed) return undefined;
  const message = new VideoPushMessage(target, event.sender, pushed.content, pushed.folders);
  return Object.assign(message, { type: event.type });
}

export function getMessageStatus(
  { target, messageId }: VideoPushMessage,
  callback: Callback<[status: VideoPushMessageStatus]>,
  timeout?: number,
): void {
  const servers = target?.servers ?? [];
  const read = ({ status, applied }: Sent): [VideoPushMessageStatus] => {
    const appliedServers = listOf(textOf)(applied, 'applied')?.flatMap((id) => findById(servers, id) ?? []);
    return [new VideoPushMessageStatus(textOf(status), appliedServers)];
  };
  const path = `${urls.videopushMessage}/${encode(messageId)}`;
  const request = { path, data: { s: sessionsOf(withoutSilent(servers)) }, timeout, endsInSilence: true };
  callOwner(servers[0]?.service, request, callback, read);
}
