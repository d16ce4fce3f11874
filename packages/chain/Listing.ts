import type { LinkState } from './LinkState';

/** How often in a row something must be missing, or a list be empty, before that is believed. */
const ENOUGH = 3;

/**
 * What a list holds that is asked for again and again. A recorder that has just started may send an empty list, or half of it:
 * what was there stays, in its place, until it has been missing several times in a row.
 */
export class Listing<Item> {
  readonly #keyOf: (item: Item) => string;
  #listed: readonly Item[] = [];
  /** How often in a row each thing that was there has been missing, by its key. It may come back at any time. */
  #absences: ReadonlyMap<string, number> = new Map();
  #emptyAnswers = 0;

  constructor(keyOf: (item: Item) => string) {
    this.#keyOf = keyOf;
  }

  /** Takes an answer, and gives what counts as listed now: with what is missing for the first time or the second. */
  take(answer: readonly Item[]): readonly Item[] {
    const answered = new Map(answer.map((item) => [this.#keyOf(item), item]));
    const known = new Set([...this.#absences.keys(), ...this.#listed.map(this.#keyOf)]);
    const missing = [...known].filter((key) => !answered.has(key));
    this.#absences = new Map(missing.map((key) => [key, (this.#absences.get(key) ?? 0) + 1]));
    this.#emptyAnswers = answer.length === 0 ? this.#emptyAnswers + 1 : 0;
    this.#listed = this.#isAnyDoubted() ? this.#merge(answered) : answer;
    return this.#listed;
  }

  /** `missed` where something has gone that was there. A list that has always been empty is `known` in the end. */
  get state(): Extract<LinkState, 'known' | 'doubted' | 'missed'> {
    const isDoubted = this.#emptyAnswers > 0 && this.#emptyAnswers < ENOUGH;
    if (isDoubted || this.#isAnyDoubted()) return 'doubted';
    return this.#absences.size > 0 ? 'missed' : 'known';
  }

  #isAnyDoubted = () => [...this.#absences.values()].some((times) => times < ENOUGH);

  /** In the order of before, which a half list would change, and what is new behind it. */
  #merge(answered: ReadonlyMap<string, Item>): readonly Item[] {
    const before = new Map(this.#listed.map((item) => [this.#keyOf(item), item]));
    for (const [key, times] of this.#absences) if (times >= ENOUGH) before.delete(key);
    return [...new Map([...before, ...answered]).values()];
  }
}
