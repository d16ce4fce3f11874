import { Trigger } from '../events';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import type { Server } from '../Server';

type TriggersReply = { Triggers?: { id: ItemId; name?: string; state?: number }[] };

/** The soft triggers of a recorder. */
export function getTriggers(callback: Callback<[triggers: Trigger[], server: Server]>, server: Server): void {
  const read = ({ Triggers }: TriggersReply): [Trigger[], Server] => [
    listOf(Triggers).map(({ id, name, state }) => new Trigger(server, id, name, state)),
    server,
  ];
  const request = { path: urls.trigger, data: { s: server.sessionId } };
  call(server.service, request, callback, read, {
    content: 'Triggers',
    list: 'Triggers',
    refusalText: GENERAL_ERROR,
  });
}
