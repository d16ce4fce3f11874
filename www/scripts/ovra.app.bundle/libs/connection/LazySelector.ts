/** One of those to choose from, and what its test is called with. */
export type SelectorItem<Item, Args extends readonly unknown[]> = { item: Item; args: Args };

/** Chooses the first in the list that passes a test, however long those before it take. Cancels nothing. */
export class LazySelector<Item, Args extends readonly unknown[]> {
  /**
   * @param cap how many tests run at once at most
   * @param items the preferred ones first
   * @param cb the test; one that fails to give an answer counts as not passed
   */
  constructor(
    readonly cap: number,
    readonly items: readonly SelectorItem<Item, Args>[],
    readonly cb: (...args: Args) => Promise<boolean>,
  ) {}

  /** Gives null when none passes. */
  select(): Promise<Item | null> {
    return new Promise((resolve) => {
      const results: (boolean | undefined)[] = this.items.map(() => undefined);
      const decide = () => {
        const first = results.findIndex((passed) => passed !== false);
        if (first < 0 || results[first]) resolve(this.items[first]?.item ?? null);
      };
      const waiting = this.items.entries();
      const testOneByOne = async () => {
        for (const [position, { args }] of waiting) {
          results[position] = await this.cb(...args).catch(() => false);
          decide();
          if (results.includes(true)) return; // nothing behind it can be chosen any more
        }
      };
      decide();
      for (let running = 0; running < this.cap; running += 1) void testOneByOne();
    });
  }
}
