import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { findBySession, sessionsOf } from '../server/find';
import { ServerStatus } from '../server/statusRecords';

type SummaryReply = {
  statuses?: {
    sessionId: ItemId;
    loss?: ItemId[];
    motion?: ItemId[];
    alarm?: ItemId[];
    serverStatus?: number;
  }[];
};

export function getServersStatus(
  service: Service,
  callback: Callback<[ServerStatus[]]>,
  servers: readonly Server[],
): void {
  const read = ({ statuses }: SummaryReply): [ServerStatus[]] => [
    listOf(statuses).map(
      ({ sessionId, loss, motion, alarm, serverStatus }) =>
        new ServerStatus(findBySession(servers, sessionId), loss, motion, alarm, serverStatus),
    ),
  ];
  call(service, { path: urls.status, data: { s: sessionsOf(servers) } }, callback, read);
}
