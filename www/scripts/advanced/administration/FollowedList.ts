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
  /** The keys of what this page has ended, until a list lacks them. */
  readonly #ended = new Set<string>();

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

  /** This page has deleted or renamed something, or nobody knows whether it has: the first list without that is believed. */
  letGo(item: Item): void {
    this.#ended.add(this.#keyOf(item));
  }

  /** Shows at once what the recorder has confirmed to this page. */
  takeOver(items: readonly Item[]): void {
    const kept = new Set(items.map(this.#keyOf));
    for (const item of this.#items) if (!kept.has(this.#keyOf(item))) this.letGo(item);
    this.take(items);
  }

  protected override take(told: readonly Item[]): void {
    this.#told = new Set(told.map(this.#keyOf));
    const hasEnded = (key: string) => !this.#told.has(key) && this.#ended.delete(key);
    const others = this.#items.filter((item) => !hasEnded(this.#keyOf(item)));
    if (others.length < this.#items.length) {
      this.#listing = new Listing(this.#keyOf);
      this.#listing.take(others);
    }
    const before = this.#items;
    this.#items = this.#listing.take(told);
    if (this.#items !== before) super.take(this.#items);
  }

  #isDoubted(key: string): boolean {
    return !this.#told.has(key) && this.#items.some((item) => this.#keyOf(item) === key);
  }
}
