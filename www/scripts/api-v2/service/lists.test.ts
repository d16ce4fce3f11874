/*
 * Checks how maps, groups, tours and views are read from the lists that a web service sends. Most
 * tests set up a reply for one path, call the matching method and compare the objects that come
 * back. The picture tests look at the address a map builds for itself instead. The last test feeds
 * damaged entries to all four lists, to show that the good ones beside them survive.
 */
import { expect, test } from 'vitest';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import { loadPicture } from '../../../../test/browser/loadPicture';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;

// Leaving `legacy` out means true. The map then belongs to its `rootServer` alone: 0xc, the
// Warehouse. With false, its `servers` list counts.
test.each([
  { legacy: undefined, sent: 'true', recorders: ['Warehouse'] },
  { legacy: false, sent: 'false', recorders: ['North Gate', 'Warehouse'] },
])('a map belongs to $recorders when legacy is $legacy', async ({ legacy, sent, recorders }) => {
  const { demo, service, gate, warehouse } = await startRecorders();
  const place = { shape: 2, x: 10, y: 20, caption: 3, color: 'FF0000', flags: 5 };
  const item = { id: '771', server: '0x1f', type: 1, ...place };
  // `servers` names 0xc first, yet North Gate is expected first: the order is that of the
  // recorders passed to `getMaps`, not that of the reply.
  const map = { id: 10, parent: 0, name: 'Yard', rootServer: '0xc', servers: ['0xc', '0x1f'], items: [item] };
  const elsewhere = { ...map, rootServer: '0x99', servers: ['0x99'] };
  // Two of the three must vanish: the first lies on a recorder that wasn't asked about, the second
  // has no items.
  await demo.answer(urls.map, { body: { maps: [elsewhere, { ...map, items: undefined }, map] } });

  const [, maps] = await answerOf((callback) => service.getMaps(callback, [gate, warehouse], legacy));

  const caption = new KZWEB2.MapItemCaptionInfo(3, 'FF0000');
  // The 0 is the rotation, which the reply doesn't give. The 5 after it is `flags`.
  const items = [new KZWEB2.MapItemInfo('771', '0x1f', 1, 2, 10, 20, caption, 0, 5)];
  const servers = recorders.map((name) => ({ name }));
  // `server` is the first of `servers`, so with `legacy` false it is North Gate although
  // `rootServer` says 0xc.
  expect(maps).toMatchObject([
    { id: 10, name: 'Yard', parentId: 0, service, server: servers[0], servers, items },
  ]);
  expect((await demo.requests(urls.map))[0]?.query).toContainEqual(['legacy', sent]);
});

test('a map has a picture, whose address names all its recorders', async () => {
  const { service, depot } = await startDepot({ recorders: ['depot', 'warehouse'] });
  const [[map]] = await resultsOf<[KZWEB2.Map[]]>((callback) => service.getMaps(callback, depot));
  if (!map) throw new Error('The depot has no map.');
  // Adds a second recorder by hand, so that the address has to repeat `s`.
  map.servers = [...map.servers, new KZWEB2.Server(service, 'Warehouse', '12', false)];

  expect(map.getImageUrl()).toBe(`${service.url()}${urls.map}?map=2_1&legacy=false&s=2&s=12`);
  // Loading the picture shows that the address works, not just that it is spelled as expected.
  expect(await loadPicture(map.getImageUrl())).toMatchObject({ width: 2000, height: 1400 });
});

// These ids hold characters with a meaning in an address: a bare `&` would start a new parameter,
// `#` would cut off the rest, and `+` would be read as a space.
test.each(['2_Yard & Gate', 'Stock #2', '100% + 1'])(
  'the map "%s" is asked for its picture by its whole id',
  (id) => {
    const map = new KZWEB2.Map(new KZWEB2.Service('http://127.0.0.1'), id);
    // `searchParams` decodes the value, so the id comes back whole only if it was encoded
    // properly.
    expect(new URL(map.getImageUrl()).searchParams.get('map')).toBe(id);
  },
);

// What counts is the missing `items`. A group with an empty list is kept, as the test of damaged
// entries shows.
test('a group without items is left out', async () => {
  const { demo, service, gate } = await startRecorders();
  const doors = { id: 'g1', name: 'Doors', icon: 3, items: [{ id: '771', server: '0x1f', type: 1 }] };
  await demo.answer(urls.groups, { body: { groups: [{ id: 'g0', name: 'Empty' }, doors] } });

  const [, groups] = await answerOf((callback) => service.getGroups(callback, gate));

  expect(groups).toEqual([
    new KZWEB2.Group('g1', 'Doors', '', 3, [new KZWEB2.GroupItemInfo('771', '0x1f', 1)]),
  ]);
});

test('a tour keeps the order and the numbers of its steps', async () => {
  const { demo, service, gate } = await startRecorders();
  const folders = { id: '0', folders: [{ id: '7', name: 'Night', folders: [] }] };
  // The indexes run backwards on purpose: sorting by `index` would put Yard first, and counting
  // anew would lose the 4 and the 2.
  const views = [
    { index: 4, dwell: 10, view: 'Entrance' },
    { index: 2, dwell: 5, view: 'Yard' },
  ];
  // The first tour gives its folder as the number 7 while the folder's id is the text '7', and
  // they must still match. No folder has the id 8, so the second tour gets null instead of being
  // dropped.
  const tours = [
    { name: 'Round', folder_id: 7, views },
    { name: 'Lost', folder_id: '8', views: [] },
  ];
  await demo.answer(urls.tours, { body: { folders, tours } });

  const [, found, foundFolders] = await answerOf((callback) => service.getTours(callback, gate));

  const night = new KZWEB2.TourFolder('7', 'Night', '0');
  const steps = [new KZWEB2.TourItem(4, 10, 'Entrance'), new KZWEB2.TourItem(2, 5, 'Yard')];
  // The root comes first, without a name and as its own parent.
  expect(foundFolders).toEqual([new KZWEB2.TourFolder('0', '', '0'), night]);
  expect(found).toEqual([
    new KZWEB2.Tour('Round', night, steps, '', service),
    new KZWEB2.Tour('Lost', null, [], '', service),
  ]);
});

// Each case mixes null or mistyped entries with readable ones. `found` lists just the members that
// matter, as the comparison ignores others.
test.each([
  {
    list: 'tours',
    path: urls.tours,
    body: {
      folders: { id: 0, folders: [null, { id: 1, name: 5 }] },
      tours: [
        null,
        { name: null, folder_id: 1, views: 'none' },
        {
          name: 7,
          views: [null, { index: '3', dwell: '12', view: 'Yard' }, { dwell: -5 }, { index: 'first' }],
        },
      ],
    },
    found: [
      { name: '', folder: { name: '5' }, items: [] },
      {
        name: '7',
        folder: null,
        items: [
          { index: 3, dwell: 12, view: 'Yard' },
          { index: 0, dwell: 0, view: '' },
        ],
      },
    ],
    // Numbers sent as text are read, so index '3' becomes 3, and a number sent as a name becomes
    // text. An item list that is no list counts as empty.
    call: (gate: KZWEB2.Server) => answerOf((callback) => gate.service.getTours(callback, gate)),
  },
  {
    list: 'views',
    path: urls.getViewList,
    body: {
      Folders: { id: 0, folders: { Night: null } },
      Views: [
        null,
        { name: 7, folder: 9, layout: 'two', items: 'none' },
        { name: 'Far', layout: 4e9, items: [null, { id: 1, server: 1, type: 1, slot: 4e9 }] },
        { name: 'Torn', layout_info: { slots: [null, { x: 1, y: 0, width: 1, height: 1 }] }, items: [] },
        {
          items: [
            { id: 1, type: 1 },
            { id: 2, type: 1, slot: {} },
            { id: 3, type: 2 },
          ],
        },
      ],
    },
    found: [
      { name: '7', folder: null, layout: -1, items: [] },
      { name: 'Far', items: [{ id: 1, slotIndex: 4e9 }] },
      { name: 'Torn', layoutInfo: { name: 'Unnamed', slots: [{ width: 0 }, { left: 1 }] } },
      { name: 'Unnamed', items: [{ id: 1, slotIndex: 0 }, { id: 3 }], audioInput: { id: 3 } },
    ],
    // A null slot in a layout keeps its place with width 0, because items refer to slots by index
    // and the ones after it would otherwise shift. An item with an unreadable slot is left out,
    // but one without any slot gets 0.
    call: (gate: KZWEB2.Server) => answerOf((callback) => gate.service.getViews(callback, gate)),
  },
  {
    list: 'groups',
    path: urls.groups,
    body: {
      groups: [
        null,
        { id: '1_/A', name: null, items: [] },
        { id: '1_/B', name: 7, items: [null, { id: 771, server: 31 }] },
      ],
    },
    found: [
      { id: '1_/A', name: 'Unnamed', items: [] },
      { id: '1_/B', name: '7', items: [{ id: 771, serverId: '31' }] },
    ],
    // An item's id keeps its type, 771 staying a number, while its server becomes text: 31 turns
    // into '31'.
    call: (gate: KZWEB2.Server) => answerOf((callback) => gate.service.getGroups(callback, gate)),
  },
  {
    list: 'maps',
    path: urls.map,
    body: { maps: [5, { id: 10, name: {}, parent: [], rootServer: '0x1f', items: [] }] },
    found: [{ id: 10, name: 'Unnamed', parentId: '0', items: [] }],
    // `rootServer` has to be there for the map to be found at all, as `legacy` is left out in this
    // call.
    call: (gate: KZWEB2.Server) => answerOf((callback) => gate.service.getMaps(callback, gate)),
  },
])('damaged entries cost none of the other $list', async ({ path, body, found, call }) => {
  const { demo, gate } = await startRecorders();
  await demo.answer(path, { body });
  const [status, records] = await call(gate);
  expect(status).toMatchObject({ success: true });
  // For lists `toMatchObject` also compares the length, so an entry that should have been left out
  // makes this fail.
  expect(records).toMatchObject(found);
});
