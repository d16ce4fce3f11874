/*
 * Fetches the groups of the given recorders and builds a `Group` with its `GroupItemInfo` entries
 * from each record that can be read.
 */
import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import { idOf, listOf, needed, numberOf, readList, recordOf, type Sent, textOf } from '../request/reading';
import type { Servers, Service } from '../Service';
import { sessionsOf } from '../server/find';
import { Group, GroupItemInfo } from '../video';

/**
 * A group needs an id and an item list. One sent without `items` is dropped, while `items: []`
 * gives an empty group. In the same way a damaged item is left out without costing its group.
 */
const groupRecord = recordOf({
  id: needed(textOf),
  name: textOf,
  description: textOf,
  icon: numberOf,
  /** `server` is a session, as callers know it from the recorder. */
  items: needed(listOf(recordOf({ id: needed(idOf), server: textOf, type: numberOf }))),
});

export function getGroups(service: Service, callback: Callback<[Group[]]>, servers: Servers): void {
  const data = { s: sessionsOf(servers), output: 'json' };
  const read = (reply: Sent): [Group[]] => [
    readList(reply, 'groups', groupRecord).map(({ id, name, description, icon, items }) => {
      // `item.server` is handed on as the session text that was sent. It is not looked up among
      // `servers`.
      const infos = items.map((item) => new GroupItemInfo(item.id, item.server, item.type));
      return new Group(id, name, description, icon, infos);
    }),
  ];
  ask(service, { path: urls.groups, data }, callback, read);
}
