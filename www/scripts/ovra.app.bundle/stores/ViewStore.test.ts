/*
 * Plays the part of the recorders and of the user towards the view store: small helpers send lists
 * of views through the actions, and the tests read the result back through the store's getters.
 * Many expectations compare which recorders supplied the panels of a view, since merging joins the
 * items of the copies one after another. Other tests follow the order of the rows, odd folder
 * structures and the views kept on the device. The tests share one store, so a reset precedes each
 * of them.
 */
import { beforeEach, expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { listRecorder, listRecorders } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import ViewActions from '../actions/ViewActions';
import { ListSortTypes } from '../libs/SortUtils';
import { getServerKey, getServiceKey } from '../types/StoreUtils';
import ViewStore, { type ViewEntry } from './ViewStore';

beforeEach(() => ApplicationActions.resetAllData());

/** Has a recorder list views, each by its folders and its name. It numbers its folders from the given id on. */
function listViews(server: KZWEB2.Server, firstId: number, ...paths: readonly string[]) {
  // The root is its own parent and is entered under the empty path, which is where the recursion
  // in findFolder ends.
  const root = new KZWEB2.ViewFolder(firstId, '', firstId);
  const folders = new Map([['', root]]);
  const findFolder = (names: readonly string[]): KZWEB2.ViewFolder => {
    const known = folders.get(names.join('/'));
    if (known) return known;
    const parent = findFolder(names.slice(0, -1));
    // The parent is created first, so the size of the map is the next free offset. Counting from
    // 0, the paths of the first test make North 1 and South 2; counting from 7, the other recorder
    // has South 8 and North 9, so equal ids can't be what joins the folders.
    const folder = new KZWEB2.ViewFolder(firstId + folders.size, names.at(-1), parent.id);
    folders.set(names.join('/'), folder);
    return folder;
  };
  const views = paths.map((path, index) => {
    const names = path.split('/');
    const items = [new KZWEB2.ViewSlotItem(index, server, KZWEB2.Camera, firstId)]; // each fills a panel of its own
    return new KZWEB2.View(names.at(-1), findFolder(names.slice(0, -1)), items);
  });
  ViewActions.fetchViewsSuccess(server, views, [...folders.values()]);
}

/** Has a recorder list the view "Entrance" with a camera in each of these panels. */
const listEntrance = (server: KZWEB2.Server, ...slots: readonly number[]) => listLayout(server, 4, slots);

/**
 * The camera id is 1 throughout, but it counts together with its recorder: two recorders that fill
 * the same panel hold different cameras there.
 */
function listLayout(server: KZWEB2.Server, layout: number, slots: readonly number[]): void {
  const items = slots.map((slot) => new KZWEB2.ViewSlotItem(1, server, KZWEB2.Camera, slot));
  ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Entrance', null, items, layout)], []);
}

/**
 * A folder turns into an array that starts with its name, a view into its bare name, so ['Inner',
 * 'Attic'] is a folder with one view.
 */
const outline = (entries: readonly ViewEntry[]): unknown[] =>
  entries.map(({ item, children }) => (children ? [item.name, ...outline(children)] : item.name));

/**
 * One entry for each item, so a recorder that fills two panels appears twice. Undefined means that
 * no view was found, which differs from a view without items.
 */
const recordersOf = (id: string, ownerKey?: string) =>
  ViewStore.getView(id, ownerKey)?.items.map(({ serverInstance }) => serverInstance);

const saveView = (name: string, size = 1) => ViewActions.updateClientView({ name, size, items: [] });

test('what recorders have by the same path is one view, whose records stay until one lists its views anew', () => {
  const [gate, yard] = listRecorders(2) as [KZWEB2.Server, KZWEB2.Server];
  listViews(gate, 0, 'Lobby', 'North/Lobby', 'North/South/Lobby');
  listViews(yard, 7, 'South/Lobby', 'North/Lobby');

  expect(recordersOf('Lobby')).toEqual([gate]);
  // An id joins the folder names and the view name with line breaks. North has the id 1 on one
  // recorder and 9 on the other, yet the path is the same.
  expect(recordersOf('North\nLobby')).toEqual([gate, yard]);
  expect(recordersOf('South\nLobby')).toEqual([yard]);
  expect(recordersOf('North\nSouth\nLobby')).toEqual([gate]);

  const shared = ViewStore.getView('North\nLobby');
  const entries = ViewStore.getAllGroupedViews();
  // Cameras are no part of the views' state, so the memoised tree and list have to come back as
  // the very same objects; toBe would fail on an equal copy.
  ServerActions.fetchCamerasSuccess(gate, []);
  expect(ViewStore.getView('North\nLobby')).toBe(shared);
  expect(ViewStore.getAllGroupedViews()).toBe(entries);

  // The new list replaces the yard's former one, so its South goes. The view object fetched before
  // the change must still lead to its id.
  listViews(yard, 20, 'East/Lobby', 'North/Lobby');
  expect(shared && ViewStore.generateHistoryName(shared)).toBe('North\nLobby');
  expect(ViewStore.getView('South\nLobby')).toBeUndefined();

  ServerActions.disableServer(gate);
  expect(recordersOf('North\nLobby')).toEqual([yard]);
  expect(ViewStore.getView('Lobby')).toBeUndefined();
});

test('whoever names a recorder gets the view of that site, with the parts that others have of it', () => {
  const [gate, yard] = listRecorders(2) as [KZWEB2.Server, KZWEB2.Server];
  const { server: shop } = listRecorder(addService('http://shop.example'));
  listEntrance(gate, 0, 1);
  listEntrance(yard, 2);
  // While the shop lists nothing, the view of the other web service must not stand in for its own.
  expect(recordersOf('Entrance', getServerKey(shop))).toBeUndefined();
  // The gate already fills panel 1 and the yard panel 2, so the shop's copy can't join theirs.
  listEntrance(shop, 1, 2);

  expect(recordersOf('Entrance', getServerKey(gate))).toEqual([gate, gate, yard]);
  expect(recordersOf('Entrance', getServerKey(shop))).toEqual([shop, shop]);
  expect(recordersOf('Entrance', getServiceKey(gate.service))).toEqual([gate, gate, yard]);
  // An empty list withdraws the gate's part, but its key still leads to what its neighbour has.
  ViewActions.fetchViewsSuccess(gate, [], []);
  expect(recordersOf('Entrance', getServerKey(gate))).toEqual([yard]);
});

// The index in services is the recorder, the value its web service; own names the recorders
// expected in the view of recorder 2.
test.each([
  { where: 'each behind a web service', services: [0, 0, 1, 1], own: [2, 3] },
  { where: 'behind one web service', services: [0, 0, 0, 0], own: [2] },
  { where: 'each recorder behind its own', services: [0, 1, 2, 3], own: [2] },
])('of two sites that were set up alike, $where, no panel shows the other one', ({ services, own }) => {
  const added = [...new Set(services)].map((id) => addService(`http://service-${id}.example`));
  const servers = services.flatMap((service, id) => {
    const behind = added[service];
    return behind ? listRecorder(behind, `${id}`).server : [];
  });
  // Recorders 0 and 2 fill panel 0, recorders 1 and 3 panel 1. Recorder 2 would fit with 1 as well
  // as with 3: a web service shared with 3 alone settles it, otherwise it stays by itself.
  for (const [id, server] of servers.entries()) listEntrance(server, id % 2);
  const [, , gate] = servers;
  expect(gate && recordersOf('Entrance', getServerKey(gate))).toEqual(own.map((id) => servers[id]));
});

// A third recorder with panel 0 clashes with the first but fits the second, which then has two
// possible partners, so nothing is merged. With layout 1 it is no candidate, and the first two
// stay together. Panel 3 clashes with neither, so the three become one row.
test.each([
  { shop: [[0, 1]], rows: [[0, 1], [2]], which: 'one that fills the panels of both' },
  { shop: [[0]], rows: [[0], [1], [2]], which: 'one to which the second might belong as well' },
  { shop: [[0]], layout: 1, rows: [[0, 1], [2]], which: 'a small one that fits beside the second' },
  { shop: [[3]], rows: [[0, 1, 2]], which: 'a third that shares it' },
])('beside $which, a view that two recorders share is in $rows.length rows', ({ shop, layout = 4, rows }) => {
  const servers = listRecorders(3);
  for (const [id, server] of servers.entries())
    listLayout(server, id < 2 ? 4 : layout, [[0], [1], ...shop][id] ?? []);
  const idsOf = (items: readonly KZWEB2.ViewSlotItem[] = []) =>
    [
      ...new Set(items.flatMap(({ serverInstance: server }) => (server ? servers.indexOf(server) : []))),
    ].sort();
  expect(ViewStore.getTree().items.map(({ items }) => idsOf(items))).toEqual(rows);
  // Whoever opens a row goes on with what its recorder means.
  for (const [id, server] of servers.entries()) {
    const meant = ViewStore.getView('Entrance', getServerKey(server));
    expect(idsOf(meant?.items)).toEqual(rows.find((row) => row.includes(id)));
  }
});

test('where two web services list one recorder, its views have the parts of both', () => {
  const [here, there] = ['http://one.example', 'http://two.example'].map((url) => {
    const { server } = listRecorder(addService(url));
    // The equal serial number makes both entries one recorder, so panel 0 shows the same camera
    // twice and there is no clash. The yard, listed by the second web service, thereby also
    // belongs to the view asked for through the first.
    server.detailInfo = Object.assign(new KZWEB2.ServerDetailInfo(), { serialNo: 'G-1' });
    listEntrance(server, 0);
    return server;
  }) as [KZWEB2.Server, KZWEB2.Server];
  const { server: yard } = listRecorder(there.service, '2');
  listEntrance(yard, 1);
  expect(recordersOf('Entrance', getServerKey(here))).toEqual([here, there, yard]);
});

test('views of this device come first, then folders where their first view calls for them, or all by name', () => {
  const [gate] = listRecorders(1) as [KZWEB2.Server];
  saveView('beta');
  listViews(gate, 0, 'gamma', 'Alpha/Yard', 'Alpha/Inner/Attic', 'delta');
  const { alphabetical, reverseAlphabetical } = ListSortTypes;

  expect(outline(ViewStore.getAllGroupedViews())).toEqual([
    'beta',
    'gamma',
    ['Alpha', 'Yard', ['Inner', 'Attic']],
    'delta',
  ]);
  // With a sort, the view of this device loses its place at the front, and the order applies
  // inside the folders too.
  expect(outline(ViewStore.getAllGroupedViews(alphabetical))).toEqual([
    ['Alpha', ['Inner', 'Attic'], 'Yard'],
    'beta',
    'delta',
    'gamma',
  ]);
  expect(outline(ViewStore.getAllGroupedViews(reverseAlphabetical)).at(-1)).toEqual([
    'Alpha',
    'Yard',
    ['Inner', 'Attic'],
  ]);
});

test('folders in a circle, or without a parent, lie in the root, and a view without a folder does, too', () => {
  const [gate] = listRecorders(1) as [KZWEB2.Server];
  // Folders 1 and 2 name each other as parent, one of them by a string: if '1' did not match 1,
  // Hen would lie in Egg. No folder has the id 99.
  const folders = [
    new KZWEB2.ViewFolder(0, '', 0),
    new KZWEB2.ViewFolder(1, 'Hen', 2),
    new KZWEB2.ViewFolder(2, 'Egg', '1'),
    new KZWEB2.ViewFolder('3', 'Stray', 99),
  ];
  const views = [null, ...folders].map((folder) => new KZWEB2.View('Lobby', folder));
  // Five views make four entries, because the view without a folder and the one in the root folder
  // share the path 'Lobby'.
  ViewActions.fetchViewsSuccess(gate, views, folders);
  const expected = ['Lobby', ['Hen', 'Lobby'], ['Egg', 'Lobby'], ['Stray', 'Lobby']];
  expect(outline(ViewStore.getAllGroupedViews())).toEqual(expected);
});

test('a view of this device keeps its place when it is saved again, and outlives its recorders and a restart', () => {
  const [gate] = listRecorders(1) as [KZWEB2.Server];
  const items = [{ index: 0, serverKey: getServerKey(gate), item: 3, type: 1 }];
  saveView('Night');
  saveView('Day');
  // Night is replaced at index 0 instead of moving behind Day. Removing Noon, which isn't in the
  // list, must leave it as it is.
  ViewActions.updateClientView({ name: 'Night', size: 4, items });
  ViewActions.removeClientView('Noon');
  ServerActions.disableServer(gate);
  const stored = ViewStore.toStorageData();

  ApplicationActions.resetAllData();
  expect(ViewStore.getClientViews()).toEqual([]);
  // The round trip through JSON leaves plain data, as a restart would, and the reset before it
  // shows that nothing comes from memory.
  ViewActions.loadStorageData(JSON.parse(JSON.stringify(stored)));
  expect(ViewStore.getClientViews()).toEqual([
    { name: 'Night', size: 4, items },
    { name: 'Day', size: 1, items: [] },
  ]);
  ViewActions.removeClientView('Night');
  expect(ViewStore.getClientViews().map(({ name }) => name)).toEqual(['Day']);
});
