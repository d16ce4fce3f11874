/** One column of a table. */
export type Column<Row, Name extends string = string> = {
  /** The class of its cells and of its head. Its order, and whether it is hidden, are told by this name. */
  readonly name: Name;
  /** The text of its head, in the user's language. */
  readonly title: string;
  /** What it says of a row. The filter looks there, and without `sortValue` the rows are sorted by it. */
  readonly text?: (row: Row) => string;
  /** What is drawn in place of the text: anything that a template may hold. */
  readonly cell?: (row: Row) => unknown;
  /** Where texts would give another order, as with numbers and dates. */
  readonly sortValue?: (row: Row) => string | number;
  /** Counts the rows as they are shown, from 1. Such a column has no other member. */
  readonly isPosition?: boolean;
};

export type Direction = 'ascending' | 'descending';

/** Rows are ordered by the first of these, those that are equal there by the next one, and so on. */
export type Order = readonly (readonly [column: string, direction: Direction])[];

/** A column without a text or value has nothing to sort by. */
export const canSort = <Row>({ text, sortValue }: Column<Row>): boolean => Boolean(sortValue ?? text);
