/*
 * Hands readNotification pushed data of many shapes and compares what comes back: a link, a rule
 * or nothing. The first table looks only at the fields that a row names, since toMatchObject
 * ignores the others. The later tests turn to input that is no notification at all, to times that
 * can't be used and to texts and lists that are too long to keep.
 */
import { expect, test } from 'vitest';
import { type Notification, readNotification } from './readNotification';

/**
 * A rule with just enough to be read. Rows spread it and then override one field, so that a result
 * of undefined can be put down to that field alone.
 */
const rule = { rule_name: 'Person in the yard', rule_id: '1', server_id: '7' };

const read = (data: object) => readNotification({ title: 'Yard', additionalData: data });

test.each<{ kind: string; data: object; is: Partial<Notification> | undefined }>([
  {
    kind: 'of a link',
    data: { guid: 'a', source_id: 771, extra_source_id: '-1', time: '2024-03-05T07:08:09Z' },
    is: { kind: 'link', guid: 'a', sourceId: 771, extraId: '-1', time: new Date('2024-03-05T07:08:09Z') },
  },
  {
    kind: 'of an iOS phone',
    data: { foreground: true, data: { guid: 'a' } },
    is: { guid: 'a', arrivedAt: expect.any(Date) },
  },
  { kind: 'of both kinds', data: { guid: 'a', ...rule }, is: { kind: 'link' } },
  {
    kind: 'of a rule',
    data: {
      ...rule,
      source_type: '1',
      source_id: { id: 5 },
      metadata: [{ key: 'ObjectType', value: 'car' }],
    },
    is: { ruleId: 1, sourceType: 1, sourceId: 5, metadata: [{ key: 'ObjectType', value: 'car' }] },
  },
  {
    kind: 'of a rule in texts',
    data: { ...rule, source_id: '{"id":"5"}', metadata: '[{"key":"ObjectId","value":9}]' },
    is: { sourceId: '5', metadata: [{ key: 'ObjectId', value: 9 }] },
  },
  {
    kind: 'with a broken source and broken metadata',
    data: {
      ...rule,
      source_id: '{',
      metadata: [null, 1, { key: 2, value: 'x' }, { key: 'x', value: {} }, { key: 'toString', value: 'x' }],
    },
    is: { sourceId: undefined, metadata: [{ key: 'toString', value: 'x' }] },
  },
  { kind: 'with a server that is no text', data: { ...rule, server_id: 7 }, is: { serverId: '' } },
  { kind: 'with a rule that is no number', data: { ...rule, rule_id: 'first' }, is: undefined },
  { kind: 'about nothing', data: { guid: { toString: 1 }, rule_name: [] }, is: undefined },
])('reads a notification $kind', ({ data, is }) => {
  const notification = read(data);
  if (is) expect(notification).toMatchObject(is);
  else expect(notification).toBe(undefined);
});

test.each(['null', '5', '"text"', '[]', '{"additionalData":null}'])('%s is no notification', (received) => {
  expect(readNotification(JSON.parse(received))).toBe(undefined);
});

test.each([undefined, 'soon', 12, '2199-01-01T00:00:00Z', '9'.repeat(1_000_000)])(
  'something that has happened at "%.20s" has happened now',
  (time) => {
    // Were nothing read, Number(undefined) would give NaN, which is not less than 5000, so a
    // missing notification fails here as well.
    expect(Math.abs(Number(read({ guid: 'a', time })?.time) - Date.now())).toBeLessThan(5000);
  },
);

test.each([
  { form: 'as they are', send: (metadata: object[]) => metadata },
  { form: 'as a text', send: (metadata: object[]) => JSON.stringify(metadata) },
])('of details that come $form it keeps no more than can be shown, but outlines whole', ({ send }) => {
  const long = 'x'.repeat(1_000_000);
  // 10 + 900 × 5 + 3 + 2 = 4515 characters: far more than the 500 that other texts may have, but
  // within the 100,000 of an outline.
  const outline = `POLYGON ((${'1 1, '.repeat(900)}1 1))`;
  const entries = [
    { key: 'BoundingBox', value: outline },
    { key: 'BoundingBox', value: long },
    { key: long, value: long },
  ];
  const metadata = [...entries, ...Array.from({ length: 1000 }, () => ({ key: 'ObjectId', value: 1 }))];
  const notification = readNotification({
    title: long,
    message: long,
    additionalData: { ...rule, metadata: send(metadata) },
  });
  expect(notification).toMatchObject({ title: 'x'.repeat(500), text: 'x'.repeat(500) });
  const kept = notification?.kind === 'rule' ? notification.metadata : [];
  // Of 1003 entries, the overlong outline is skipped without counting. The whole outline, the
  // shortened entry and 98 of the ObjectId entries make up the 100.
  expect(kept).toHaveLength(100);
  expect(kept.slice(0, 2)).toEqual([entries[0], { key: 'x'.repeat(500), value: 'x'.repeat(500) }]);
});
