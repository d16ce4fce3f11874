import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import { countOf, nameOf, recordsOf } from '../request/damagedReply';
import type { Servers, Service } from '../Service';
import { sessionsOf } from '../server/find';
import { Group, GroupItemInfo } from '../video';

type GroupReply = {
  id: ItemId;
  name?: string;
  description?: string;
  icon?: number;
  items?: { id: ItemId; server: string; type: number }[];
};

export function getGroups(service: Service, callback: Callback<[Group[]]>, servers: Servers): void {
  const data = { s: sessionsOf(servers), output: 'json' };
  const read = ({ groups }: { groups?: GroupReply[] }): [Group[]] => [
    recordsOf(listOf(groups)).flatMap(processGroupResponse),
  ];
  call(service, { path: urls.groups, data }, callback, read, { list: 'groups' });
}

/** The group, or nothing for one without items. */
function processGroupResponse({ id, name, description, icon, items }: GroupReply): Group[] {
  if (!items) return [];
  const infos = recordsOf(items).map((item) => new GroupItemInfo(item.id, item.server, countOf(item.type)));
  return [new Group(id, nameOf(name), nameOf(description), countOf(icon), infos)];
}
