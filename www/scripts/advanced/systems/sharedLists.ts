import type { Server } from '../../api-v2/Server';
import type { Service } from '../../api-v2/Service';
import type { Group } from '../../api-v2/video/Group';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import type { View, ViewFolder } from '../../api-v2/video/View';
import { publish, subscribe } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { getLoadedServers, getLoadedSystems } from '../state/queries';
import { type SharedList, state } from '../state/state';
import { inRounds } from './inRounds';
import { byName, sortMaps } from './order';

/** Milliseconds between two requests for the same list: at the start, one system after the other is loaded. */
const PERIOD = 1000;

/** A list that the web service makes of all loaded systems together. */
type Feed<List> = {
  name: SharedList;
  none: List;
  /** Gives nothing when the request has failed. */
  fetch(servers: readonly Server[]): Promise<List | undefined>;
  /** What is left of an older list by the systems that are still loaded. */
  keep(list: List, servers: readonly Server[]): List;
  /** @param systems those that were asked: of any other, the next round brings the items */
  tell(list: List, systems: SystemRecord[]): void;
};

/**
 * Keeps the views, maps and groups up to date while systems come and go.
 * @returns asks again for the lists whose last request has failed
 */
export function keepSharedLists(service: Service): () => void {
  const feeds = [follow(viewsOf(service)), follow(mapsOf(service)), follow(groupsOf(service))];
  return () => {
    for (const { name, refresh } of feeds) if (state.failedLists.has(name)) refresh();
  };
}

function follow<List>({ name, none, fetch, keep, tell }: Feed<List>) {
  let held = none;
  const hold = (list: List, systems: SystemRecord[], hasFailed = false) => {
    held = list;
    if (hasFailed) state.failedLists.add(name);
    else state.failedLists.delete(name);
    tell(list, systems);
  };
  const refresh = inRounds(PERIOD, async () => {
    const systems = getLoadedSystems();
    if (systems.length === 0) return;
    const sessions = systems.map(({ server }) => server.sessionId);
    const asked = fetch(systems.map(({ server }) => server));
    const list = await asked.catch(() => undefined); // nothing is sent where the web service misses its resource key
    // A log-out or another log-in meanwhile has asked for the next round.
    if (systems.some(({ loaded, server }, index) => !loaded || server.sessionId !== sessions[index])) return;
    if (list) hold(list, systems);
    else hold(keep(held, getLoadedServers()), getLoadedSystems(), true);
  });
  subscribe('loadedServersChanged', ({ length }) => {
    if (length > 0) refresh();
    else hold(none, []);
  });
  return { name, refresh };
}

const viewsOf = (service: Service): Feed<{ views: View[]; folders: ViewFolder[] }> => ({
  name: 'views',
  none: { views: [], folders: [] },
  fetch: (servers) =>
    new Promise((resolve) => {
      service.getViews(({ success }, views = [], folders = []) => {
        resolve(success ? { views: views.toSorted(byName), folders } : undefined);
      }, servers);
    }),
  keep: ({ views, folders }, servers) => ({
    views: views.filter(({ items }) =>
      isNoneOrSome(
        items,
        ({ serverInstance }) => serverInstance !== null && servers.includes(serverInstance),
      ),
    ),
    folders,
  }),
  tell: ({ views, folders }, systems) => publish('serversViewsLoaded', systems, views, folders),
});

const mapsOf = (service: Service): Feed<RecorderMap[]> => ({
  name: 'maps',
  none: [],
  fetch: (servers) =>
    new Promise((resolve) => {
      service.getMaps(
        ({ success }, maps = []) => resolve(success ? sortMaps(maps) : undefined),
        servers,
        false,
      );
    }),
  keep: (maps, servers) => maps.filter((map) => map.servers.some((server) => servers.includes(server))),
  tell: (maps, systems) => publish('serverMapsLoaded', systems, maps),
});

const groupsOf = (service: Service): Feed<Group[]> => ({
  name: 'groups',
  none: [],
  fetch: (servers) =>
    new Promise((resolve) => {
      service.getGroups(({ success }, groups = []) => resolve(success ? groups : undefined), servers);
    }),
  keep: (groups, servers) =>
    groups.filter(({ items }) =>
      isNoneOrSome(items, ({ serverId }) => servers.some(({ sessionId }) => sessionId === serverId)),
    ),
  tell: (groups, systems) => publish('serverGroupsLoaded', systems, groups),
});

/** What is empty belongs to no system, and so to none that is gone. */
const isNoneOrSome = <Item>(items: readonly Item[], test: (item: Item) => boolean): boolean =>
  items.length === 0 || items.some(test);
