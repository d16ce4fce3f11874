/*
 * Checks that map ids agree between the list of maps, the links inside maps, the views, the status
 * and the image request, and that maps shared by recorders are merged. The ids contain whatever s
 * the request used, so the first test runs once with a recorder id and once with a session. The
 * second uses two copies of one recorder to get a shared map.
 */
import { expect, test } from 'vitest';
import { mapItemTypes, ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { MARKUP } from '../site/markup';
import { startService } from '../testing/startService';

type Item = { id: string; type: number };
type SharedMap = { id: string; name: string; servers: string[]; items: (Item & { server: string })[] };
type Listed = { id: string; name: string; parent: string; items: Item[] };

test.each([{ by: 'its id' }, { by: 'a session' }])(
  'a map has one id wherever it is named, for a recorder that is known by $by',
  async ({ by }) => {
    const { get, logIn } = await startService();
    const s = by === 'its id' ? '2' : await logIn(2, 'admin', 'harbour');
    const { maps } = (await get('map', { s })).body as { maps: Listed[] };
    const { Views } = (await get('getViewList', { s })).body as { Views: { items: Item[] }[] };
    // Maps are found by name here, so that the expected links can be written without assuming ids
    // for all of them.
    const idOf = (name: string) => maps.find((map) => map.name === name)?.id ?? '';
    const [ground, yard] = [idOf('Ground Floor'), idOf('Yard')];
    const [roof, basement] = [idOf('Roof Level'), idOf('Basement')];
    expect([ground, yard]).toEqual([`${s}_1`, `${s}_2`]);
    expect(maps.map(({ parent }) => parent)).toEqual([yard, '0', ground, ground]);

    const idsOf = (items: Item[], kind: number) => items.flatMap(({ id, type }) => (type === kind ? id : []));
    const links = maps.map(({ items }) => idsOf(items, mapItemTypes.group));
    // The rows follow the order of the list: Ground Floor, Yard, Roof Level, Basement. Links may
    // run in both directions, so they do not form a tree.
    expect(links).toEqual([[roof, basement, yard], [ground], [ground], [ground, yard]]);
    expect(Views.flatMap(({ items }) => idsOf(items, ViewSlotItemTypes.group))).toEqual([ground]);
    expect((await get('status', { s, map: yard })).body).toMatchObject({ map: [{ id: yard }] });
    expect((await get('map', { s, map: yard })).headers.get('Content-Type')).toBe('image/png');
    // The bare number is not an id: without the prefix of s, no map matches.
    expect((await get('map', { s, map: '2' })).status).toBe(404);
  },
);

test('a map that two recorders share is one, with the items of both', async () => {
  const { get } = await startService({ recorders: ['testRoom', 'testRoom'], hasMarkup: true });
  const list = async (legacy: string) =>
    ((await get('map', { s: ['20', '120'], legacy })).body as { maps: SharedMap[] }).maps;
  // Each recorder has one map of its own and one that is shared, so merging leaves three of the
  // four. The shared one takes its id from the first recorder, 20.
  const [alone, shared, other] = await list('false');
  expect([alone?.servers, other?.servers]).toEqual([['20'], ['120']]);
  expect(alone?.items).toHaveLength(200);
  expect(shared).toMatchObject({ id: '20_2', name: `All Rooms${MARKUP}`, servers: ['20', '120'] });
  const owners = shared?.items.map(({ server, id }) => `${server}/${id}`);
  expect(owners).toEqual(['20/1', '20/2', '20/3', '20/4', '120/1', '120/2', '120/3', '120/4']);
  // The older form does not merge, and names the shared map once for each recorder.
  expect(await list('true')).toHaveLength(4);
});
