/*
 * Checks the order of lists through both entrances: sortItems, which rearranges the list it is
 * given, and generateSort, which gives a comparison for the array's own sort. Both read values by
 * path and compare them alike.
 */
import { expect, test } from 'vitest';
import { generateSort, ListSortTypes, sortItems } from './SortUtils';

const named = (...names: (string | undefined)[]) => names.map((name) => ({ name }));

test.each([
  { sortType: ListSortTypes.normal, names: ['cherry', 'apple', 'Banana'] },
  { sortType: ListSortTypes.alphabetical, names: ['apple', 'Banana', 'cherry'] },
  { sortType: ListSortTypes.reverseAlphabetical, names: ['cherry', 'Banana', 'apple'] },
])('a list sorted $sortType is $names', ({ sortType, names }) => {
  const items = named('cherry', 'apple', 'Banana');

  // The identity matters: callers get back the same array, not a sorted copy.
  expect(sortItems(items, ['name'], sortType)).toBe(items);
  expect(items).toEqual(named(...names));
});

test('the next path decides while the values are equal, numbers by their size', () => {
  const [tenth, second, gate] = [
    { name: 'Door', server: { id: 10 } },
    { name: 'door', server: { id: 2 } },
    { name: 'Gate', server: { id: 1 } },
  ];
  const props = ['name', 'server.id'];

  // "Door" and "door" tie without case, so the id decides: 2 comes before 10, which as texts would
  // be the other way round. Reversing turns every path, the ids included.
  expect([gate, tenth, second].sort(generateSort(props))).toEqual([second, tenth, gate]);
  expect([second, gate, tenth].sort(generateSort(props, true))).toEqual([gate, tenth, second]);
  expect(generateSort(props)(gate, { ...gate })).toBe(0);
});

test('what has no value comes first, wherever it stands and however far the path leads', () => {
  expect(sortItems(named('b', undefined, 'a'), ['name'], ListSortTypes.alphabetical)).toEqual(
    named(undefined, 'a', 'b'),
  );
  const items = [{ server: { name: 'North' } }, { server: null }, {}, { server: { name: 'East' } }];
  // A null server and a missing one both count as empty text, so they tie and keep the order in
  // which they came.
  expect(sortItems(items, ['server.name'], ListSortTypes.alphabetical)).toEqual([
    { server: null },
    {},
    { server: { name: 'East' } },
    { server: { name: 'North' } },
  ]);
});
