import { EventExtraInfo, Event as RecorderEvent } from '../events';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import type { Server } from '../Server';
import { IETF2Date } from '../util/dates';

type EventReply = {
  event: number;
  time: string;
  device?: ItemId;
  /** A further item that the event concerns. */
  extra?: { item: ItemId; type: number } | null;
};

export function getEvents(
  server: Server,
  callback: Callback<[RecorderEvent[]]>,
  filter?: number | readonly number[],
): void {
  const s = server.sessionId;
  const data = filter === undefined ? { s } : { s, filter };
  const read = ({ events }: { events?: EventReply[] }): [RecorderEvent[]] => [
    listOf(events).map(({ event, time, device, extra }) => {
      const extraInfo = extra && new EventExtraInfo(server, extra.item, extra.type);
      return new RecorderEvent(server, event, IETF2Date(time), device, extraInfo);
    }),
  ];
  call(server.service, { path: urls.events, data }, callback, read);
}
