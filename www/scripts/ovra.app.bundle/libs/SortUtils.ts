/** How a list is sorted. */
export const ListSortTypes = {
  /** As the items come. */
  normal: 'normal',
  alphabetical: 'alphabetical',
  reverseAlphabetical: 'reverseAlphabetical',
} as const;

export type ListSortType = (typeof ListSortTypes)[keyof typeof ListSortTypes];

/**
 * Compares two items by the property at the first path, and by the next one while they are equal. A path may
 * lead through other records ("server.service.name"). Case does not count.
 */
export function generateSort(
  props: readonly string[],
  reverse = false,
): (one: unknown, other: unknown) => number {
  const paths = props.map((path) => path.split('.'));
  return (one, other) => compareAll(valuesAt(one, paths), valuesAt(other, paths), reverse);
}

/** Sorts the list itself and gives it back. */
export function sortItems<Item>(
  items: Item[],
  props: readonly string[],
  sortType: ListSortType = ListSortTypes.normal,
): Item[] {
  if (sortType === ListSortTypes.normal) return items;
  const paths = props.map((path) => path.split('.'));
  const reverse = sortType === ListSortTypes.reverseAlphabetical;
  // Each item's values are read once: a list of thousands compares each item a dozen times.
  const sorted = items
    .map((item) => ({ item, values: valuesAt(item, paths) }))
    .sort((one, other) => compareAll(one.values, other.values, reverse));
  for (const [index, { item }] of sorted.entries()) items[index] = item;
  return items;
}

type Values = readonly (number | string)[];

const valuesAt = (item: unknown, paths: readonly (readonly string[])[]): Values =>
  paths.map((path) => valueAt(item, path));

function compareAll(one: Values, other: Values, reverse: boolean): number {
  // An iterator would cost ten times as much as the comparison.
  for (let index = 0; index < one.length; index++) {
    const order = compare(one[index] ?? '', other[index] ?? '');
    if (order) return reverse ? -order : order;
  }
  return 0;
}

/** A number, or a text in lower case: the empty one where the path leads nowhere. */
function valueAt(item: unknown, path: readonly string[]): number | string {
  const value = path.reduce<unknown>((record, name) => Reflect.get(Object(record), name), item);
  if (typeof value === 'number' || value instanceof Date) return Number(value);
  return String(value ?? '').toLowerCase();
}

function compare(one: number | string, other: number | string): number {
  if (typeof one !== typeof other) return compare(String(one), String(other));
  if (one === other) return 0;
  return one < other ? -1 : 1;
}
