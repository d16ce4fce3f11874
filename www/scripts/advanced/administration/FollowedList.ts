import { type LinkState, Listing } from '@brinmoor/chain';
import type { SubscriptionManager } from '../systems/SubscriptionManager';
import type { ConfigPage } from './ConfigPage';
import { Followed, type Source } from './Followed';

type ListSource<Item> = Source<readonly Item[]> & { keyOf: (item: Item) => string };

/**
 * A list that a page follows. A recorder that restarts tells of half of it for a while, or of nothing: what was there stays until
 * it has been missing several times in a row. Only what this page has ended itself goes at once.
 */
export class FollowedList<Item> extends Followed<readonly Item[]> {
  readonly #keyOf: (item: Item) => string;
  #listing: Listing<Item>;
  #items: readonly Item[] = [];
  /** The keys of all that the newest list has. */
  #told: ReadonlySet<string> = new Set();
  /** By its key, what may go without any doubt: `ended` as soon as an answer lacks it, `perhaps` with the next answer alone. */
  readonly #released = new Map<string, 'ended' | 'perhaps'>();

  constructor(page: ConfigPage, subscriptions: SubscriptionManager, source: ListSource<Item>) {
    super(page, subscriptions, source);
    this.#keyOf = source.keyOf;
    this.#listing = new Listing(source.keyOf);
  }

  /** What counts as listed now. */
  get items(): readonly Item[] {
    return this.#items;
  }

  protected override get certainty(): LinkState {
    return this.#listing.state;
  }

  /**
   * @param item what is about to be changed, if anything
   * @returns whether the recorder has told by now what it holds, and not left out the item, which may yet be there
   */
  override async readAgain(item?: Item): Promise<boolean> {
    const hasCome = await super.readAgain();
    return hasCome && !(item && this.#isDoubted(this.#keyOf(item)));
  }

  /** Perhaps this page has deleted or renamed something, and the recorder is about to tell: its next answer is believed. */
  letGo(item: Item): void {
    this.#released.set(this.#keyOf(item), 'perhaps');
  }

  /** Shows at once what the recorder has confirmed to this page. It may list what has ended with that once more. */
  takeOver(items: readonly Item[]): void {
    const kept = new Set(items.map(this.#keyOf));
    const ended = this.#items.map(this.#keyOf).filter((key) => !kept.has(key));
    for (const key of ended) this.#released.set(key, 'ended');
    this.#beginWith(items);
    super.take(items);
  }

  protected override take(told: readonly Item[]): void {
    const before = this.#items;
    this.#told = new Set(told.map(this.#keyOf));
    const missing = [...this.#released.keys()].filter((key) => !this.#told.has(key));
    const others = this.#items.filter((item) => !missing.includes(this.#keyOf(item)));
    if (others.length < this.#items.length) this.#beginWith(others);
    for (const [key, is] of this.#released) {
      if (is === 'perhaps' || missing.includes(key)) this.#released.delete(key);
    }
    this.#items = this.#listing.take(told);
    // News that tell nothing new bring the very list that is known, which isn't drawn again.
    if (this.#items !== before) super.take(this.#items);
  }

  /** The doubt about anything else begins anew. */
  #beginWith(items: readonly Item[]): void {
    this.#listing = new Listing(this.#keyOf);
    this.#items = this.#listing.take(items);
  }

  #isDoubted(key: string): boolean {
    return !this.#told.has(key) && this.#items.some((item) => this.#keyOf(item) === key);
  }
}
