import type { OpenRow } from './listOpenRows';

/** Rows that somebody uses, and which therefore stay drawn wherever their list is scrolled to. */
export class RowsInUse {
  /** One for each reason, and how many neighbours of the row stay with it. */
  readonly #uses = new Set<{ id: string; neighbours: number }>();

  /** Counts a row as used until the returned function is called. */
  use(id: string, neighbours = 0): () => void {
    const use = { id, neighbours };
    this.#uses.add(use);
    return () => void this.#uses.delete(use);
  }

  /** Where the rows stand in the list. */
  findIn(rows: readonly OpenRow[]): readonly number[] {
    return [...this.#uses].flatMap(({ id, neighbours }) => {
      const place = rows.findIndex((row) => row.id === id);
      if (place === -1) return [];
      const first = Math.max(0, place - neighbours);
      return rows.slice(first, place + neighbours + 1).map((_, index) => first + index);
    });
  }
}
