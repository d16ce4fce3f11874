import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import type { Server } from '../Server';
import type { Servers, Service } from '../Service';
import { filterBySession, sessionsOf } from '../server/find';
import { MapItemCaptionInfo, MapItemInfo, Map as RecorderMap } from '../video';

type MapReply = {
  id: ItemId;
  parent?: ItemId;
  name?: string;
  description?: string;
  items?: {
    id: ItemId;
    /** A session id, as in the two lists below. */
    server: string;
    type: number;
    shape?: number;
    x?: number;
    y?: number;
    caption?: number;
    color?: string;
    rotation?: number;
    flags?: number;
  }[];
  /** The one recorder that an older web service names. */
  rootServer?: ItemId;
  servers?: ItemId[];
};

export function getMaps(
  service: Service,
  callback: Callback<[RecorderMap[]]>,
  servers: Servers,
  legacy: boolean,
): void {
  const data = { s: sessionsOf(servers), legacy, output: 'json' };
  const read = ({ maps }: { maps?: MapReply[] }): [RecorderMap[]] => [
    listOf(maps).flatMap((map) => processMapResponse(map, [servers].flat(), legacy)),
  ];
  call(service, { path: urls.map, data }, callback, read, { list: 'maps' });
}

/** The map, or nothing for one without items or without a recorder that could be asked about it. */
function processMapResponse(map: MapReply, asked: readonly Server[], legacy: boolean): RecorderMap[] {
  const servers = filterBySession(asked, legacy ? [map.rootServer ?? ''] : listOf(map.servers));
  const [rootServer] = servers;
  if (!map.items || !rootServer) return [];

  const items = map.items.map(
    ({ id, server, type, shape, x, y, caption, color, rotation, flags }) =>
      new MapItemInfo(id, server, type, shape, x, y, new MapItemCaptionInfo(caption, color), rotation, flags),
  );
  const { id, parent, name, description } = map;
  return [new RecorderMap(rootServer.service, id, rootServer, parent, name, description, items, servers)];
}
