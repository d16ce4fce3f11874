import { flatten, type PlacedRow } from './TreeRow';

/** Knows which rows of a tree are marked, and finds those whose mark may change without a look at the others. */
export class RowMarks<Item> {
  #rows: ReadonlyMap<string, readonly PlacedRow<Item>[]> = new Map();
  #marks: ReadonlySet<string> = new Set();

  setRows(rows: readonly PlacedRow<Item>[]): void {
    const byMark = new Map<string, PlacedRow<Item>[]>();
    for (const placed of flatten(rows)) {
      for (const mark of placed.row.marks ?? []) {
        const others = byMark.get(mark);
        if (others) others.push(placed);
        else byMark.set(mark, [placed]);
      }
    }
    this.#rows = byMark;
  }

  /** @returns the rows that have one of the new marks, and those that have one of the marks that are gone */
  setMarks(marks: ReadonlySet<string>): Record<'added' | 'removed', readonly PlacedRow<Item>[]> {
    const before = this.#marks;
    this.#marks = marks;
    const rowsOf = (some: ReadonlySet<string>, others: ReadonlySet<string>) =>
      [...some].flatMap((mark) => (others.has(mark) ? [] : (this.#rows.get(mark) ?? [])));
    return { added: rowsOf(marks, before), removed: rowsOf(before, marks) };
  }

  isMarked({ row }: PlacedRow<Item>): boolean {
    return row.marks?.some((mark) => this.#marks.has(mark)) ?? false;
  }
}
