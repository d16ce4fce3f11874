import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import { idOf, listOf, numberOf, readList, recordOf, type Sent, textOf } from '../request/reading';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { findBySession, sessionsOf } from '../server/find';
import { ServerStatus } from '../server/statusRecords';

const summaryRecord = recordOf({
  sessionId: textOf,
  loss: listOf(idOf),
  motion: listOf(idOf),
  alarm: listOf(idOf),
  serverStatus: numberOf,
});

export function getServersStatus(
  service: Service,
  callback: Callback<[ServerStatus[]]>,
  servers: readonly Server[],
): void {
  const read = (reply: Sent): [ServerStatus[]] => [
    readList(reply, 'statuses', summaryRecord).map(
      ({ sessionId, loss, motion, alarm, serverStatus }) =>
        new ServerStatus(findBySession(servers, sessionId ?? ''), loss, motion, alarm, serverStatus),
    ),
  ];
  ask(service, { path: urls.status, data: { s: sessionsOf(servers) } }, callback, read);
}
