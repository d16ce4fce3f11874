import { ANSWER_DISTANCE, ENOUGH_ANSWERS, steadyNow } from '@brinmoor/chain';
import type { Order } from './Order';

/** By what the things of a list are told apart. */
export type Traits<Item> = {
  /** Empty for what only gets its key from the recorder. */
  keyOf: (item: Item) => string;
  /** All that an order can change, unless that is the whole. */
  factsOf?: (item: Item) => unknown;
  /** Whether something that is newly listed is what was ordered. */
  isOrdered?: (listed: Item, ordered: Item) => boolean;
  /** Puts what was ordered into what is still listed as before. Without this, it takes its place. */
  put?: (listed: Item, ordered: Item) => Item;
};

/** What an order does to a list: `replaces` is missing for something new, `becomes` for what is deleted. */
export type Replacement<Item> = { readonly replaces?: Item | undefined; readonly becomes?: Item | undefined };

type Entry<Item> = Replacement<Item> & {
  readonly order: Order;
  /** What the thing was like, which may change in place. */
  readonly before: string | undefined;
  /** What was listed already, and so can't be what is new. */
  readonly known: ReadonlySet<string>;
  /** How many lists in a row have shown what was replaced, since the order has ended. Enough of them tell that somebody has undone it. */
  oldLists: number;
  countedAt: number;
};

/** The orders about one list of a recorder, through which all that it tells is read. */
export class Orders<Item> {
  readonly #traits: Traits<Item>;
  #entries: readonly Entry<Item>[] = [];
  /** The keys of all that the newest list has. */
  #told: ReadonlySet<string> = new Set();

  constructor(traits: Traits<Item>) {
    this.#traits = traits;
  }

  add(order: Order, { replaces, becomes }: Replacement<Item>): void {
    const before = replaces && this.#describe(replaces);
    if (before !== undefined && becomes && before === this.#describe(becomes)) return; // such as another password
    const entry = {
      order,
      replaces,
      becomes,
      before,
      known: this.#told,
      oldLists: 0,
      countedAt: Number.NEGATIVE_INFINITY,
    };
    this.#entries = [...this.#entries, entry];
  }

  /** Whether the recorder has yet to tell what has come of an order. */
  get areAwaited(): boolean {
    return this.#entries.some(({ order: { state } }) => state === 'confirmed' || state === 'unanswered');
  }

  /** Takes what the recorder tells, and gives it as it is by now. */
  read(told: readonly Item[]): readonly Item[] {
    this.#told = new Set(told.map(this.#traits.keyOf));
    let listed = told;
    // Each order was given for what the one before has left.
    this.#entries = this.#entries.filter((entry) => {
      const isAwaited = this.#isAwaited(entry, listed);
      if (isAwaited) listed = this.#carryOut(entry, listed);
      return isAwaited;
    });
    return listed;
  }

  /** What is listed, with all that the recorder has confirmed. */
  apply(listed: readonly Item[]): readonly Item[] {
    return this.#entries.reduce((items, entry) => this.#carryOut(entry, items), listed);
  }

  /** Whether something that a list lacks has surely gone: by order, it is deleted, or listed there under another key. */
  hasGone(item: Item, told: readonly Item[]): boolean {
    const { keyOf } = this.#traits;
    const isMeant = (one?: Item) => one !== undefined && keyOf(one) === keyOf(item);
    return this.#entries.some(({ order, replaces, becomes }) => {
      if (order.state === 'refused') return false;
      if (!replaces || !becomes) return isMeant(replaces ?? becomes);
      return isMeant(replaces) && told.some((listed) => keyOf(listed) === keyOf(becomes));
    });
  }

  #isAwaited(entry: Entry<Item>, told: readonly Item[]): boolean {
    const { state } = entry.order;
    if (state === 'refused' || !this.#isOld(entry, told)) return false;
    const isDistant = steadyNow() - entry.countedAt >= ANSWER_DISTANCE;
    if (state !== 'sending' && isDistant) {
      entry.oldLists += 1;
      entry.countedAt = steadyNow();
    }
    return entry.oldLists < ENOUGH_ANSWERS;
  }

  /** Whether a list still shows what the order replaces. */
  #isOld({ replaces, becomes, before, known }: Entry<Item>, told: readonly Item[]): boolean {
    const { keyOf, isOrdered = (listed, ordered) => keyOf(listed) === keyOf(ordered) } = this.#traits;
    if (!replaces) {
      return !told.some(
        (item) => !known.has(keyOf(item)) && becomes !== undefined && isOrdered(item, becomes),
      );
    }
    const listed = told.find((item) => keyOf(item) === keyOf(replaces));
    return listed !== undefined && (!becomes || this.#describe(listed) === before);
  }

  #carryOut(entry: Entry<Item>, items: readonly Item[]): readonly Item[] {
    const { keyOf, put = (_listed, ordered) => ordered } = this.#traits;
    const { replaces, becomes } = entry;
    if (entry.order.state !== 'confirmed' || !this.#isOld(entry, items)) return items;
    if (!replaces) return becomes && keyOf(becomes) ? [...items, becomes] : items;
    return items.flatMap((item) => {
      if (keyOf(item) !== keyOf(replaces)) return [item];
      return becomes ? [put(item, becomes)] : [];
    });
  }

  #describe(item: Item): string {
    const { factsOf = (whole) => whole } = this.#traits;
    return JSON.stringify(factsOf(item));
  }
}
