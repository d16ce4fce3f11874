import type { LinkState } from '@brinmoor/chain';
import type { Server } from '../../api-v2';
import type { PublicationCallback, Topic } from '../../api-v2/channel/Subscription';
import type { ResponseStatus } from '../../api-v2/ResponseStatus';
import { subscribe } from '../core/bus';
import { checkSession } from '../systems/keepAlive';
import { Link } from '../systems/Link';
import type { SubscriptionManager } from '../systems/SubscriptionManager';
import type { ConfigPage } from './ConfigPage';
import type { Orders } from './Orders';
import type { Reading } from './outcome';

export type Source<Content> = {
  topic: Topic;
  /** What fills the placeholders of the topic. */
  ids?: readonly unknown[];
  /** Topics that tell of some change, after which all is read again. */
  hints?: readonly Topic[];
  read: (server: Server, callback: (status: ResponseStatus, content?: Content) => void) => void;
  /** What a live change brings, or nothing where all has to be read again. */
  pick: (...delivery: never[]) => Content | undefined;
  show: (content: Content) => void;
  /** Those about what is read, which is a whole of its own. */
  orders?: Orders<Content>;
  /**
   * Nothing is known yet, and reading has failed.
   * @param until something is known, or the page is hidden
   */
  onFailure: (until: AbortSignal) => void;
};

/**
 * Something that a recorder holds, as a page shows it: read whenever the page is shown, and kept up to date for as long. What
 * was under way before the last reading counts for nothing.
 */
export class Followed<Content> {
  readonly #link: Link<[content: Content]>;
  #isKnown = false;
  /** There while the user has been told that nothing is known. */
  #failure: AbortController | undefined;

  constructor(
    private readonly page: ConfigPage,
    private readonly subscriptions: SubscriptionManager,
    private readonly source: Source<Content>,
  ) {
    this.#link = new Link({
      owner: page.systemId,
      rank: 'urgent',
      watch: () => () => page.isShown, // the next showing reads everything
      send: (callback) => page.system && source.read(page.system.server, callback),
      take: (content) => content !== undefined && this.take(content),
      judge: () => this.certainty,
      onFailure: () => {
        if (page.system) void checkSession(page.system); // the next sign of life may be a minute away
        this.#tellOfFailure();
      },
    });
    page.whileShown((until) => {
      this.#follow(until);
      subscribe(
        'serverLoaded',
        (id, isLoaded) => void (isLoaded && id === page.systemId && this.#follow(until)),
        until,
      );
    });
  }

  /** How far what has come can be relied on. Whatever is in doubt is asked for again. */
  protected get certainty(): LinkState {
    return this.source.orders?.areAwaited ? 'doubted' : 'known';
  }

  /** Reads everything at once, as before and after a change. Until the answer, older news are passed over. */
  async readAgain(): Promise<Reading> {
    if (!this.page.system || !this.page.isShown) return 'failed';
    await this.#link.ask();
    const { state } = this.#link;
    return state === 'failed' || state === 'notAsked' ? 'failed' : 'whole';
  }

  /** What the recorder tells is shown. */
  protected take(told: Content): void {
    this.#endFailure();
    this.#isKnown = true;
    const { orders, show } = this.source;
    for (const content of orders?.read([told]) ?? [told]) show(content);
  }

  #follow(until: AbortSignal): void {
    const { system } = this.page;
    if (!system) return;
    const { server } = system;
    this.readAgain();
    const hear: PublicationCallback = (_subscription, ...delivery) => {
      if (this.#link.state === 'asking' || !this.page.isShown) return;
      const content = this.source.pick(...delivery);
      if (content !== undefined) this.take(content);
      // What was in doubt before is asked for again by itself.
      const isNewlyDoubted = this.certainty === 'doubted' && this.#link.state !== 'doubted';
      if (content === undefined || isNewlyDoubted) this.readAgain();
    };
    this.subscriptions.subscribeFn(this.source.topic, server, hear, this.source.ids);
    for (const hint of this.source.hints ?? []) {
      this.subscriptions.subscribeFn(hint, server, () => this.readAgain());
    }
    until.addEventListener('abort', () => this.subscriptions.unsubscribeFn(server), { once: true });
    until.addEventListener('abort', () => this.#endFailure(), { once: true });
  }

  #tellOfFailure(): void {
    if (this.#isKnown || this.#failure) return;
    this.#failure = new AbortController();
    this.source.onFailure(this.#failure.signal);
  }

  #endFailure(): void {
    this.#failure?.abort();
    this.#failure = undefined;
  }
}
