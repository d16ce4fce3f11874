import { flatten, type PlacedRow } from './TreeRow';

/** Knows which rows of a tree are marked. */
export class RowMarks<Item> {
  #marks: ReadonlySet<string> = new Set();

  /** @returns those of the rows that have one of the new marks, and those that have one of the marks that are gone */
  setMarks(
    marks: ReadonlySet<string>,
    rows: readonly PlacedRow<Item>[],
  ): Record<'added' | 'removed', readonly PlacedRow<Item>[]> {
    const before = this.#marks;
    this.#marks = marks;
    const rowsOf = (some: ReadonlySet<string>, others: ReadonlySet<string>) => {
      const changed = new Set([...some].filter((mark) => !others.has(mark)));
      if (changed.size === 0) return [];
      return flatten(rows).filter(({ row }) => row.marks?.some((mark) => changed.has(mark)));
    };
    return { added: rowsOf(marks, before), removed: rowsOf(before, marks) };
  }

  isMarked({ row }: PlacedRow<Item>): boolean {
    return row.marks?.some((mark) => this.#marks.has(mark)) ?? false;
  }
}
