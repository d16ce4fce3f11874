import { EventExtraInfo, Event as RecorderEvent } from '../events';
import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import { idOf, needed, numberOf, readList, recordOf, type Sent, timeOf } from '../request/reading';
import type { Server } from '../Server';

const eventRecord = recordOf({
  event: needed(numberOf),
  time: timeOf,
  device: idOf,
  /** A further item that the event concerns. */
  extra: recordOf({ item: needed(idOf), type: needed(numberOf) }),
});

export function getEvents(
  server: Server,
  callback: Callback<[RecorderEvent[]]>,
  filter?: number | readonly number[],
): void {
  const s = server.sessionId;
  const data = filter === undefined ? { s } : { s, filter };
  const read = (reply: Sent): [RecorderEvent[]] => [
    readList(reply, 'events', eventRecord).map(({ event, time = null, device, extra }) => {
      const extraInfo = extra && new EventExtraInfo(server, extra.item, extra.type);
      return new RecorderEvent(server, event, time, device, extraInfo);
    }),
  ];
  ask(server.service, { path: urls.events, data }, callback, read);
}
