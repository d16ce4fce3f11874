import { expect, test } from 'vitest';
import { mapItemTypes, ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { startService } from '../testing/startService';

type Item = { id: string; type: number };
type Listed = { id: string; parent: string; items: Item[] };

test.each([{ by: 'its id' }, { by: 'a session' }])(
  'a map has one id wherever it is named, for a recorder that is known by $by',
  async ({ by }) => {
    const { get, logIn } = await startService();
    const s = by === 'its id' ? '2' : await logIn(2, 'admin', 'harbour');
    const { maps } = (await get('map', { s })).body as { maps: Listed[] };
    const { Views } = (await get('getViewList', { s })).body as { Views: { items: Item[] }[] };
    const [ground = '', yard = ''] = maps.map(({ id }) => id);
    expect([ground, yard]).toEqual([`${s}_1`, `${s}_2`]);
    expect(maps.map(({ parent }) => parent)).toEqual(['0', ground]);

    const idsOf = (items: Item[], kind: number) => items.flatMap(({ id, type }) => (type === kind ? id : []));
    expect(maps.flatMap(({ items }) => idsOf(items, mapItemTypes.group))).toEqual([yard]);
    expect(Views.flatMap(({ items }) => idsOf(items, ViewSlotItemTypes.group))).toEqual([ground]);
    expect((await get('status', { s, map: yard })).body).toMatchObject({ map: [{ id: yard }] });
    expect((await get('map', { s, map: yard })).headers.get('Content-Type')).toBe('image/png');
    expect((await get('map', { s, map: '2' })).status).toBe(404);
  },
);
