import { type LinkState, Listing } from '@brinmoor/chain';
import type { SubscriptionManager } from '../systems/SubscriptionManager';
import type { ConfigPage } from './ConfigPage';
import { Followed, type Source } from './Followed';
import type { Order } from './Order';
import { Orders, type Replacement, type Traits } from './Orders';
import type { Reading } from './outcome';

type ListSource<Item> = Source<readonly Item[]> & Traits<Item>;

/**
 * A list that a page follows. A recorder that restarts tells of half of it for a while, or of nothing: what was there stays until
 * it has been missing several times in a row. What the administrator has changed shows as soon as the recorder has confirmed it,
 * and only what they have ended goes at once.
 */
export class FollowedList<Item> extends Followed<readonly Item[]> {
  readonly #keyOf: (item: Item) => string;
  readonly #orders: Orders<Item>;
  #listing: Listing<Item>;
  #items: readonly Item[] = [];
  /** The keys of all that the newest list has, as it is by now. */
  #told: ReadonlySet<string> = new Set();

  constructor(page: ConfigPage, subscriptions: SubscriptionManager, source: ListSource<Item>) {
    super(page, subscriptions, source);
    this.#keyOf = source.keyOf;
    this.#orders = new Orders(source);
    this.#listing = new Listing(source.keyOf);
  }

  /** What counts as listed now. */
  get items(): readonly Item[] {
    return this.#items;
  }

  protected override get certainty(): LinkState {
    return this.#orders.areAwaited ? 'doubted' : this.#listing.state;
  }

  /** @param item what is about to be changed, if anything. A list that lacks it tells nothing of it, which may yet be there. */
  override async readAgain(item?: Item): Promise<Reading> {
    const reading = await super.readAgain();
    const isLacking = reading === 'whole' && item !== undefined && this.#isDoubted(this.#keyOf(item));
    return isLacking ? 'lacking' : reading;
  }

  /** To be called with each order that changes the list, before it is sent. */
  expect(order: Order, ...replacements: readonly Replacement<Item>[]): void {
    for (const replacement of replacements) this.#orders.add(order, replacement);
    order.whenConfirmed(() => {
      this.#beginWith(this.#orders.apply(this.#items));
      super.take(this.#items);
    });
  }

  protected override take(told: readonly Item[]): void {
    const before = this.#items;
    const gone = before.filter((item) => this.#orders.hasGone(item, told));
    const listed = this.#orders.read(told);
    this.#told = new Set(listed.map(this.#keyOf));
    const left = before.filter((item) => !gone.includes(item) || this.#told.has(this.#keyOf(item)));
    if (left.length < before.length) this.#beginWith(left);
    this.#items = this.#listing.take(listed);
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
