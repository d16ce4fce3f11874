import { Trigger } from '../events';
import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { idOf, needed, numberOf, readList, recordOf, type Sent, textOf } from '../request/reading';
import type { Server } from '../Server';

const triggerRecord = recordOf({ id: needed(idOf), name: textOf, state: numberOf });

/** The soft triggers of a recorder. */
export function getTriggers(callback: Callback<[triggers: Trigger[], server: Server]>, server: Server): void {
  const read = (reply: Sent): [Trigger[], Server] => [
    readList(reply, 'Triggers', triggerRecord).map(
      ({ id, name, state }) => new Trigger(server, id, name, state),
    ),
    server,
  ];
  const request = { path: urls.trigger, data: { s: server.sessionId } };
  ask(server.service, request, callback, read, {
    content: 'Triggers',
    refusalText: GENERAL_ERROR,
  });
}
