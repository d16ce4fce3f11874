import { type LinkState, Listing, Repetition } from '@brinmoor/chain';
import type { ShownList } from '@brinmoor/chain/renewWhileShown';
import type { Rank } from '@brinmoor/chain/sendInTurn';
import { untilReleased } from '@brinmoor/presses';
import type { ItemId } from '../../api-v2/ItemId';
import { ResponseStatus } from '../../api-v2/ResponseStatus';
import { isSameReply } from '../../api-v2/request/answers';
import type { Callback } from '../../api-v2/request/call';
import { ask } from './ask';

type LinkOptions<Results extends readonly unknown[]> = {
  /** The id of the system that is asked. The web service itself has none. */
  owner?: string;
  rank?: Rank;
  /** Is called with each request, and gives what tells whether the answer still counts: under another log-in, somebody asks anew. */
  watch?: () => () => boolean;
  send: (callback: Callback<Results>) => void;
  take: (...results: Partial<Results>) => void;
  /** Says how far what has come can be relied on. */
  judge?: () => LinkState;
  /** What an answer waits for before it is taken, if anything. */
  settle?: () => Promise<void> | undefined;
  onFailure?: () => void;
};

/** One link of the chain from the web service to what its systems hold: once asked for, it is asked for until it has come. */
export class Link<Results extends readonly unknown[]> {
  readonly #options: LinkOptions<Results>;
  readonly #repetition: Repetition;
  #state: LinkState = 'notAsked';
  #isWanted = () => false;
  #newest = Promise.resolve();
  #lastStatus: ResponseStatus | undefined;

  constructor(options: LinkOptions<Results>) {
    this.#options = options;
    this.#repetition = new Repetition({
      owner: options.owner ?? '',
      getState: () => this.state,
      ask: () => void this.ask(),
    });
  }

  get state(): LinkState {
    return this.#isWanted() ? this.#state : 'notAsked';
  }

  /** Asks in place of any request that is under way. Resolves when the newest one has ended. */
  ask(rank?: Rank): Promise<void> {
    this.#begin('asking', rank);
    return this.#newest;
  }

  /** Asks once more for what is known. It stays so meanwhile, and nobody hears of an answer that is the same as the last one. */
  renew(): Promise<void> {
    this.#begin('known', 'renewal');
    return this.#newest;
  }

  /** Asks, unless an answer is on its way. */
  join(): Promise<void> {
    return this.state === 'asking' ? this.#newest : this.ask();
  }

  #begin(state: 'asking' | 'known', rank = this.#options.rank ?? 'detail'): void {
    const holds = this.#options.watch?.();
    const isWanted = () => holds?.() ?? true; // another one for each request
    this.#isWanted = isWanted;
    this.#enter(state);
    this.#newest = this.#send(rank, isWanted);
  }

  async #send(rank: Rank, isWanted: () => boolean): Promise<void> {
    const { send, take, judge, onFailure, settle } = this.#options;
    const isNewest = () => this.#isWanted === isWanted;
    const answer = await ask<Results>(
      rank,
      () => isNewest() && isWanted(),
      (callback) => {
        try {
          send(callback);
        } catch {
          // Nothing is sent where the web service misses its resource key.
          callback(new ResponseStatus(), ...([] as readonly unknown[] as Partial<Results>));
        }
      },
    );
    const settled = settle?.();
    if (settled) await settled;
    if (!isNewest()) return this.#newest;
    if (!answer || !isWanted()) {
      this.#enter('notAsked');
      return;
    }
    const [status, ...results] = answer;
    const isNews = this.#state !== 'known' || !isSameReply(status, this.#lastStatus);
    this.#lastStatus = status;
    if (!isNews) return;
    if (status.success) take(...(results as Partial<Results>));
    else onFailure?.();
    this.#enter(status.success ? (judge?.() ?? 'known') : 'failed');
  }

  #enter(state: LinkState): void {
    this.#state = state;
    this.#repetition.follow();
  }
}

type ListOptions<Item> = Omit<LinkOptions<[readonly Item[]]>, 'take' | 'judge' | 'settle'> & {
  keyOf?: (item: Item) => string;
  /** Gives something known the values that it is listed with now. Without this, each list brings other objects. */
  update?: (known: Item, listed: Item) => void;
  /** Whether an answer counts as it is, since something else tells the same. */
  isCertain?: (answer: readonly Item[]) => boolean;
  take: (items: Item[]) => void;
  /** Whether the list lacks something that the user relies on. */
  lacksAny?: () => boolean;
};

/** A link that brings a list. What was there stays in it until it has been missing several times in a row. */
export class ListLink<Item> extends Link<[readonly Item[]]> {
  /** The next answer counts as it is: somebody has just changed what there is, or sees something else from now on. */
  readonly believeNext: () => void;
  /**
   * Brings what is known already up to date, and gives it in place of what was heard of it: everything stays the same object as
   * long as the user does, also after it was gone for a while, since a panel may hold it still.
   */
  readonly recognize: (items: readonly Item[]) => Item[];
  /** The user has left. */
  readonly forget: () => void;
  /** Whether what it lacks may yet come, also while that is being asked for. */
  readonly isDoubted: () => boolean;
  /** Whether it has come, and lacks nothing that may yet come. It stays so while it is asked for once more. */
  readonly isSettled: () => boolean;
  /** Changes what has just been listed into what it is by now, where somebody knows better, and tells whether it had to. */
  correct?: (items: readonly Item[]) => boolean;
  /** Itself where it is known, for as long as it is on the screen. */
  readonly getShown: () => readonly ShownList[];

  constructor({ keyOf = keyOfItem, update, isCertain, take, lacksAny, ...options }: ListOptions<Item>) {
    let listing = new Listing<Item>(keyOf);
    let isOld: boolean | undefined;
    const known = new Map<string, Item>();
    const recognize = (items: readonly Item[]): Item[] => {
      if (!update) return [...items];
      return items.map((item) => {
        const same = known.get(keyOf(item)) ?? item;
        if (same !== item) update(same, item);
        known.set(keyOf(item), same);
        return same;
      });
    };
    const believeNext = () => {
      listing = new Listing(keyOf);
    };
    super({
      ...options,
      settle: untilReleased,
      take: (items = []) => {
        isOld = this.correct?.(items);
        if (isCertain?.(items)) believeNext();
        take(recognize(listing.take(items)));
      },
      judge: () => {
        if (isOld) return 'doubted';
        return listing.state === 'known' && lacksAny?.() ? 'missed' : listing.state;
      },
    });
    this.believeNext = believeNext;
    this.recognize = recognize;
    this.forget = () => {
      known.clear();
      believeNext();
    };
    this.isDoubted = () => listing.state === 'doubted';
    this.isSettled = () => !this.isDoubted() && Number.isFinite(listing.age);
    const isKnown = () => this.state === 'known';
    this.getShown = () => (isKnown() ? [{ listing, renew: () => this.renew().then(isKnown) }] : []);
  }
}

const keyOfItem = (item: unknown): string => `${(item as { id: ItemId }).id}`;
