/*
 * Fetches the maps of the given recorders and builds a map object with its items from each record.
 * `readMap` matches the sessions a record names against the recorders that were asked about, since
 * a map is tied to `Server` objects and not to the sessions that were sent.
 */
import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import {
  idOf,
  listOf,
  needed,
  numberOf,
  type Read,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import type { Server } from '../Server';
import type { Servers, Service } from '../Service';
import { filterBySession, sessionsOf } from '../server/find';
import { MapItemCaptionInfo, MapItemInfo, Map as RecorderMap } from '../video';

const itemRecord = recordOf({
  id: needed(idOf),
  /** A session, as in the two members for the recorders of a map. */
  server: textOf,
  type: numberOf,
  shape: numberOf,
  x: numberOf,
  y: numberOf,
  caption: numberOf,
  color: textOf,
  rotation: numberOf,
  flags: numberOf,
});

/**
 * A record without an id or an item list is dropped. The other members may be missing.
 */
const mapRecord = recordOf({
  id: needed(idOf),
  parent: idOf,
  name: textOf,
  description: textOf,
  items: needed(listOf(itemRecord)),
  /** The one recorder that an older web service names. */
  rootServer: textOf,
  servers: listOf(textOf),
});

export function getMaps(
  service: Service,
  callback: Callback<[RecorderMap[]]>,
  servers: Servers,
  legacy: boolean,
): void {
  // `legacy` goes to the web service and also decides below which member of the reply is read, so
  // both must use the same value.
  const data = { s: sessionsOf(servers), legacy, output: 'json' };
  const read = (reply: Sent): [RecorderMap[]] => [
    readList(reply, 'maps', mapRecord).flatMap((map) => readMap(map, [servers].flat(), legacy)),
  ];
  ask(service, { path: urls.map, data }, callback, read);
}

/** The map, or nothing for one without a recorder that could be asked about it. */
function readMap(map: Read<typeof mapRecord>, asked: readonly Server[], legacy: boolean): RecorderMap[] {
  // With `rootServer` 0xc and `servers` 0xc and 0x1f, legacy gives the recorder 0xc alone,
  // otherwise both if both were asked about.
  const servers = filterBySession(asked, legacy ? [map.rootServer ?? ''] : (map.servers ?? []));
  // The first match serves as the map's main recorder and supplies its service, whatever
  // `rootServer` says when `legacy` is false.
  const [rootServer] = servers;
  if (!rootServer) return [];

  const items = map.items.map(
    ({ id, server, type, shape, x, y, caption, color, rotation, flags }) =>
      new MapItemInfo(id, server, type, shape, x, y, new MapItemCaptionInfo(caption, color), rotation, flags),
  );
  const { id, parent, name, description } = map;
  return [new RecorderMap(rootServer.service, id, rootServer, parent, name, description, items, servers)];
}
