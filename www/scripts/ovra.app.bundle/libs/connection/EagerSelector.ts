import type { SelectorItem } from './LazySelector';

/** Chooses whichever passes a test first, wherever it stands in the list, and cancels the tests still running. */
export class EagerSelector<Item, Args extends readonly unknown[]> {
  /**
   * @param cap how many tests run at once at most
   * @param items the ones to begin with first
   * @param cb the test; it is told by the signal when nobody waits for it any more
   */
  constructor(
    readonly cap: number,
    readonly items: readonly SelectorItem<Item, Args>[],
    readonly cb: (...args: [...Args, signal: AbortSignal]) => Promise<boolean>,
  ) {}

  /** Gives null when none passes. */
  select(): Promise<Item | null> {
    return new Promise((resolve) => {
      const decision = new AbortController();
      const waiting = this.items.values();
      const testOneByOne = async () => {
        for (const { item, args } of waiting) {
          const passed = await this.cb(...args, decision.signal).catch(() => false);
          if (decision.signal.aborted) return;
          if (passed) {
            decision.abort();
            return resolve(item);
          }
        }
      };
      Promise.all(Array.from({ length: this.cap }, testOneByOne)).then(() => resolve(null));
    });
  }
}
