/*
 * Answers with the maps or the camera groups of the recorders that a request names, or with the
 * image of a single map. Visitors whose user group may neither watch nor search this way are
 * dropped first, so their recorders are missing from the answer instead of causing a refusal. Map
 * ids are built from the visitor's s, and the list, the links and the image lookup all use
 * mapIdOf, so that an id from one is found by the others.
 */
import {
  mapItemCaptionPositionTypes,
  mapItemShapeTypes,
  mapItemTypes,
} from '../../www/scripts/api-v2/head/itemTypes';
import { type DemoReply, type RouteTable, succeed, withoutEmpty } from '../http';
import { mapIdOf } from '../mapIdOf';
import { Refusal } from '../Refusal';
import { mayLive, maySearch } from '../rights';
import type { Site } from '../Site';
import type { FloorPlan } from '../site/arrangements';
import { type Visitor, visitorsOf } from '../visitors';

/** Maps and groups: other ways than lists to find a camera. */
export const mapRoutes = (site: Site): RouteTable => ({
  map: (request) => {
    const visitors = visitorsOf(site, request).filter(
      ({ group }) => mayLive(group, 'maps') || maySearch(group, 'maps'),
    );
    if (request.data.has('map')) return sendImage(visitors, request.data.get('map'));
    // A request that leaves legacy out counts as legacy; only the exact word false gets the merged
    // list.
    const isLegacy = request.data.get('legacy') !== 'false';
    return succeed({ maps: isLegacy ? listMaps(visitors) : listMapsTogether(visitors) });
  },

  groups: (request) => {
    const visitors = visitorsOf(site, request).filter(
      ({ group }) => mayLive(group, 'groups') || maySearch(group, 'groups'),
    );
    const groups = visitors.flatMap(({ recorder, s }) =>
      recorder.groups.map(({ items, ...group }) => ({
        id: `${s}_/${group.name}`,
        ...group,
        ...withoutEmpty({ items: items.map(({ id, type }) => ({ id: `${id}`, server: s, type })) }),
      })),
    );
    return succeed(withoutEmpty({ groups }));
  },
});

/** Older clients know one recorder for each map. */
const listMaps = (visitors: readonly Visitor[]) =>
  visitors.flatMap((visitor) =>
    visitor.recorder.maps.map((map) => ({ ...describeMap(map, visitor), rootServer: visitor.s })),
  );

/**
 * Shared maps count as the same if their names are equal. The first recorder gives the id, parent
 * and description; later ones add only their items and their s. Recorders 20 and 120 with the same
 * shared map thus yield one entry, 20_2, with both in servers.
 */
function listMapsTogether(visitors: readonly Visitor[]) {
  const maps = new Map<string, ReturnType<typeof describeMap> & { servers: string[] }>();
  for (const visitor of visitors) {
    for (const map of visitor.recorder.maps) {
      const described = describeMap(map, visitor);
      // Maps that are not shared are kept apart by id, even if their names are equal.
      const key = map.isShared ? `shared: ${map.name}` : described.id;
      // Items start empty because those of the first recorder are added below like all others;
      // copying them here would list them twice.
      const together = maps.get(key) ?? { ...described, items: [], servers: [] };
      together.items.push(...described.items);
      together.servers.push(visitor.s);
      maps.set(key, together);
    }
  }
  return [...maps.values()];
}

async function sendImage(visitors: readonly Visitor[], id: string | null): Promise<DemoReply> {
  // The search covers only the visitors that passed the rights check, so a map they may not see is
  // answered like an unknown one, with 404.
  const [map] = visitors.flatMap(({ recorder, s }) =>
    recorder.maps.filter((listed) => mapIdOf(s, listed.id) === id),
  );
  if (!map) throw new Refusal('Unknown map', 404);
  const { drawPlan } = await import('../pictures/plans'); // too much to load for tests that never look
  return { body: await drawPlan(map.plan), headers: { 'Content-Type': 'image/png' } };
}

/**
 * An item of type group leads to another map and so needs a map id. Other items keep their plain
 * id, as a string. A map without a parent gets 0.
 */
const describeMap = ({ id, parent, name, description, items }: FloorPlan, { s }: Visitor) => ({
  id: mapIdOf(s, id),
  parent: parent === undefined ? '0' : mapIdOf(s, parent),
  name,
  description,
  items: items.map(
    ({ id, type, x, y, rotation = 0, shape = 'balloon', caption = 'bottom', color = 'FFFFFF' }) => ({
      id: type === mapItemTypes.group ? mapIdOf(s, id) : `${id}`,
      server: s,
      type,
      shape: mapItemShapeTypes[shape],
      x,
      y,
      caption: mapItemCaptionPositionTypes[caption],
      color,
      rotation,
      flags: 0,
    }),
  ),
});
