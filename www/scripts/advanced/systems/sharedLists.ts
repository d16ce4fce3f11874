import type { ItemId } from '../../api-v2/ItemId';
import type { Callback } from '../../api-v2/request/call';
import type { Server } from '../../api-v2/Server';
import type { Service } from '../../api-v2/Service';
import { withoutSilent } from '../../api-v2/server/withoutSilent';
import { getFolderPaths } from '../../api-v2/service/folders';
import type { Group } from '../../api-v2/video/Group';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import type { View, ViewFolder } from '../../api-v2/video/View';
import { publish, subscribe } from '../core/bus';
import { isSameArrangement } from '../core/isSameArrangement';
import { isSameMap } from '../core/isSameMap';
import { ownId } from '../core/ownId';
import type { SystemRecord } from '../core/records';
import { tellApart, viewKeyOf } from '../core/viewKeyOf';
import { getLoadedServers, getLoadedSystems } from '../state/queries';
import { type SharedList, state } from '../state/state';
import { groupKeyOf } from './groupKeyOf';
import { inRounds } from './inRounds';
import { ListLink } from './Link';
import { byName, sortMaps } from './order';
import { serviceLinks } from './serviceLinks';
import { watchLogin } from './systemLists';

/** Milliseconds between two requests for the same list: at the start, one system after the other is loaded. */
const PERIOD = 1000;

/** A list that the web service makes of all loaded systems together. */
type Feed<Item> = {
  name: SharedList;
  keyOf: (item: Item) => string;
  /** Whether two answers may tell of the same thing, though its key is another one by now. */
  isSame: (one: Item, other: Item) => boolean;
  fetch: (callback: Callback<[readonly Item[]]>, servers: readonly Server[]) => void;
  /** Whether an item belongs to one of these systems. What is empty belongs to none, and so to none that is gone. */
  isOf: (item: Item, servers: readonly Server[]) => boolean;
  /** @param systems those that were asked: of any other, the next round brings the items */
  tell: (items: Item[], systems: SystemRecord[]) => void;
};

/** Keeps the views, maps and groups up to date while systems come and go. */
export function keepSharedLists(service: Service): void {
  let folders: ViewFolder[] = [];
  follow<View>({
    name: 'views',
    keyOf: viewKeyOf,
    isSame: isSameArrangement,
    fetch(callback, servers) {
      service.getViews((status, views, listed) => {
        const isWhole = servers.length === getLoadedServers().length;
        if (listed) folders = join(isWhole ? [] : folders, identify(listed), ({ id }) => `${id}`);
        tellApart(views ?? []);
        callback(status, views);
      }, servers);
    },
    isOf: ({ items }, servers) =>
      isNoneOrSome(
        items,
        ({ serverInstance }) => serverInstance !== null && servers.includes(serverInstance),
      ),
    tell: (views, systems) => publish('serversViewsLoaded', systems, views.toSorted(byName), folders),
  });
  follow<RecorderMap>({
    name: 'maps',
    keyOf: ({ id, server }) => `${server?.id} ${ownId(id)}`,
    isSame: isSameMap,
    fetch: (callback, servers) => service.getMaps(callback, servers, false),
    isOf: (map, servers) => map.servers.some((server) => servers.includes(server)),
    tell: (maps, systems) => publish('serverMapsLoaded', systems, sortMaps(maps)),
  });
  follow<Group>({
    name: 'groups',
    keyOf: groupKeyOf,
    isSame: isSameArrangement,
    fetch: (callback, servers) => service.getGroups(callback, servers),
    isOf: ({ items }, servers) =>
      isNoneOrSome(items, ({ serverId }) => servers.some(({ sessionId }) => sessionId === serverId)),
    tell: (groups, systems) => publish('serverGroupsLoaded', systems, groups),
  });
}

function follow<Item extends object>({ name, keyOf, isSame, fetch, isOf, tell }: Feed<Item>): void {
  let held: readonly Item[] = [];
  let asked: SystemRecord[] = [];
  /** The keys of all that stood in the same answer. */
  const listedWith = new WeakMap<Item, ReadonlySet<string>>();
  /** What one answer has told of side by side are two, however alike they are. */
  const areTwins = (one: Item, other: Item) =>
    isSame(one, other) && !listedWith.get(one)?.has(keyOf(other)) && !listedWith.get(other)?.has(keyOf(one));
  /** What another system answers for than before is listed twice, until the first record is believed to be gone. */
  const withoutTwins = (items: readonly Item[]) =>
    items.filter((item) => items.findLast((other) => other === item || areTwins(item, other)) === item);
  /** Those whose systems are away come back with them. */
  const tellOf = (systems: SystemRecord[]) => {
    const servers = getLoadedServers();
    tell(servers.length > 0 ? withoutTwins(held.filter((item) => isOf(item, servers))) : [], systems);
  };
  /** What a silent system has told stays as it was. */
  const withLeftOut = (items: readonly Item[], servers: readonly Server[]) => {
    const leftOut = getLoadedServers().filter((server) => !servers.includes(server));
    if (leftOut.length === 0) return items;
    return join(
      items,
      held.filter((item) => isOf(item, leftOut)),
      keyOf,
    );
  };
  const link = new ListLink<Item>({
    rank: 'load',
    keyOf,
    watch() {
      const heard = withoutSilent(getLoadedServers());
      asked = getLoadedSystems().filter(({ server }) => heard.includes(server));
      const logins = asked.map(watchLogin);
      return () => logins.every((holds) => holds()); // or else the next round has been asked for
    },
    send(callback) {
      const servers = asked.map(({ server }) => server);
      fetch((status, items) => {
        const heard = withoutSilent(getLoadedServers());
        const hasHung = !status.success && !servers.every((server) => heard.includes(server));
        if (hasHung && heard.length > 0) void link.ask(); // the others are asked at once
        const keys = new Set(items?.map(keyOf));
        for (const item of items ?? []) listedWith.set(item, keys);
        callback(status, items && withLeftOut(items, servers));
      }, servers);
    },
    take(items) {
      held = items;
      state.failedLists.delete(name);
      tellOf(asked);
    },
    lacksAny: () => getLoadedSystems().some((system) => !asked.includes(system)),
    onFailure() {
      state.failedLists.add(name);
      tellOf(getLoadedSystems());
    },
  });
  serviceLinks[name] = link;
  const refresh = inRounds(PERIOD, async () => {
    if (getLoadedSystems().length > 0) await link.ask();
  });
  subscribe('serverLoggedOut', () => link.believeNext());
  subscribe('loadedServersChanged', ({ length }) => {
    if (length > 0) refresh();
    else tellOf([]);
  });
}

/** In the order of the first list. What stands in both is taken from the second one. */
const join = <Item>(first: readonly Item[], second: readonly Item[], keyOf: (item: Item) => string): Item[] =>
  Array.from(new Map([...first, ...second].map((item) => [keyOf(item), item])).values());

/** Whether a view or map of the system that isn't listed doesn't exist, either. */
export const hasListed = (name: 'views' | 'maps', system: SystemRecord): boolean =>
  state.listedUnder[name].get(system) === system.server.sessionId &&
  !state.failedLists.has(name) &&
  !serviceLinks[name]?.isDoubted();

/**
 * The web service numbers its folders anew for each set of systems. Here, one is known by the names that lead to it, and so it is in
 * the addresses that people keep.
 */
function identify(folders: ViewFolder[]): ViewFolder[] {
  const ids = new Map(
    Array.from(getFolderPaths(folders), ([{ id }, path]) => [
      `${id}`,
      path.length > 1 ? JSON.stringify(path) : id, // the root keeps its own
    ]),
  );
  const idOf = (id: ItemId) => ids.get(`${id}`) ?? id;
  for (const folder of folders)
    Object.assign(folder, { id: idOf(folder.id), parentId: idOf(folder.parentId) });
  return folders;
}

const isNoneOrSome = <Item>(items: readonly Item[], test: (item: Item) => boolean): boolean =>
  items.length === 0 || items.some(test);
