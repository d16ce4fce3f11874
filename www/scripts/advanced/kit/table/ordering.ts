import type { Column, Order } from './Column';

/** What a row is sorted by, in the sequence of the order's columns. */
export type SortValues = readonly (string | number)[];

/** Ignores case and accents, and puts "Camera 9" before "Camera 10". */
const texts = new Intl.Collator(undefined, { sensitivity: 'base', numeric: true });

export function sortValuesOf<Row>(row: Row, columns: readonly Column<Row>[], order: Order): SortValues {
  return order.map(([name]) => {
    const column = columns.find((column) => column.name === name);
    return column?.sortValue?.(row) ?? column?.text?.(row) ?? '';
  });
}

export function compare(one: SortValues, other: SortValues, order: Order): number {
  for (const [index, [, direction]] of order.entries()) {
    const difference = compareValues(one[index] ?? '', other[index] ?? '');
    if (difference !== 0) return direction === 'ascending' ? difference : -difference;
  }
  return 0;
}

const compareValues = (one: string | number, other: string | number): number =>
  typeof one === 'number' && typeof other === 'number' ? one - other : texts.compare(`${one}`, `${other}`);

/** The order after a click on a column's head: by that column, and where rows are equal there, as before. */
export function orderAfterClick(order: Order, name: string): Order {
  const [first] = order;
  const isTurned = first?.[0] === name && first[1] === 'ascending';
  return [[name, isTurned ? 'descending' : 'ascending'], ...order.filter(([other]) => other !== name)];
}
