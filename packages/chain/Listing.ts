import type { LinkState } from './LinkState';
import { steadyNow } from './steadyNow';

/** How often in a row a list must tell what is unlikely, such as that something is missing, before that is believed. */
export const ENOUGH_ANSWERS = 3;

/** Milliseconds in which a recorder that restarts finds all that it had, however often it is asked meanwhile. */
export const START_TIME = 20_000;

/** How often in a row something may be missing before nobody looks for it any more. That takes some six minutes. */
const LONG_GONE = 12;

/** Milliseconds. Answers that follow each other more closely, as when several need the list, tell no more than one of them. */
export const ANSWER_DISTANCE = 4000;

/** How often in a row something has been missing, since when, and whether that is believed. */
type Absence = { readonly times: number; readonly since: number; readonly isBelieved: boolean };

/**
 * What a list holds that is asked for again and again. A recorder that has just started may send an empty list, or half of it:
 * what was there stays, in its place, until it has been missing several times in a row.
 */
export class Listing<Item> {
  readonly #keyOf: (item: Item) => string;
  /** By the keys that the things had when they came: whoever takes them may change them in place. */
  #listed: ReadonlyMap<string, Item> = new Map();
  /** What was there, by its key. It may come back at any time. */
  #absences: ReadonlyMap<string, Absence> = new Map();
  #emptyAnswers = 0;
  /** When an answer has counted last. */
  #countedAt = Number.NEGATIVE_INFINITY;
  /** When it was last asked for because it had grown old. */
  #renewedAt = Number.NEGATIVE_INFINITY;
  /** How many ask for it at the moment. On a slow network, that may take longer than a page stays open. */
  #renewals = 0;

  constructor(keyOf: (item: Item) => string) {
    this.#keyOf = keyOf;
  }

  /** Takes an answer, and gives what counts as listed now: with what is missing and not yet believed to be gone. */
  take(answer: readonly Item[]): readonly Item[] {
    const isDistant = !this.isFresh;
    if (isDistant) this.#countedAt = steadyNow();
    const count = (before = 0) => (before === 0 || isDistant ? before + 1 : before);
    const answered = new Map(answer.map((item) => [this.#keyOf(item), item]));
    const missing = [...this.#absences.keys(), ...this.#listed.keys()].filter((key) => !answered.has(key));
    const absences = missing.map((key): [string, Absence] => {
      const { times: before, since = steadyNow() } = this.#absences.get(key) ?? {};
      const times = count(before);
      return [
        key,
        { times, since, isBelieved: times >= ENOUGH_ANSWERS && steadyNow() - since >= START_TIME },
      ];
    });
    this.#absences = new Map(absences.filter(([, { times }]) => times < LONG_GONE));
    this.#emptyAnswers = answer.length === 0 ? count(this.#emptyAnswers) : 0;
    const isDoubted = this.#isAnyDoubted();
    this.#listed = isDoubted ? this.#merge(answered) : answered;
    return isDoubted ? [...this.#listed.values()] : answer;
  }

  /** `missed` where something has lately gone that was there. A list that stays empty is `known` in the end. */
  get state(): Extract<LinkState, 'known' | 'doubted' | 'missed'> {
    const isDoubted = this.#emptyAnswers > 0 && this.#emptyAnswers < ENOUGH_ANSWERS;
    if (isDoubted || this.#isAnyDoubted()) return 'doubted';
    return this.#absences.size > 0 ? 'missed' : 'known';
  }

  /** Whether an answer has counted so lately that another one would tell nothing new. */
  get isFresh(): boolean {
    return steadyNow() - this.#countedAt < ANSWER_DISTANCE;
  }

  /** Milliseconds since it was last known to be true, or asked whether it still is; 0 while that is yet to be answered. */
  get age(): number {
    return this.#renewals > 0 ? 0 : steadyNow() - Math.max(this.#countedAt, this.#renewedAt);
  }

  /** To be called when somebody asks whether it is still true. Gives what is to be called with the answer. */
  beginRenewal(): () => void {
    this.#renewedAt = steadyNow();
    this.#renewals += 1;
    return () => {
      this.#renewals -= 1;
    };
  }

  /** Whether something that was there was missing in the last answer, be it that this isn't believed yet. */
  isMissing(item: Item): boolean {
    return this.#absences.has(this.#keyOf(item));
  }

  get isEmpty(): boolean {
    return this.#listed.size === 0;
  }

  #isAnyDoubted = () => [...this.#absences.values()].some(({ isBelieved }) => !isBelieved);

  /** In the order of before, which a half list would change, and what is new behind it. */
  #merge(answered: ReadonlyMap<string, Item>): ReadonlyMap<string, Item> {
    const kept = [...this.#listed].filter(([key]) => !this.#absences.get(key)?.isBelieved);
    return new Map([...kept, ...answered]);
  }
}
