import type { ResponseStatus, Server } from '../../api-v2';
import type { PublicationCallback, Topic } from '../../api-v2/channel/Subscription';
import { subscribe } from '../core/bus';
import type { SubscriptionManager } from '../systems/SubscriptionManager';
import type { ConfigPage } from './ConfigPage';

type Source<Content> = {
  topic: Topic;
  /** What fills the placeholders of the topic. */
  ids?: readonly unknown[];
  /** Topics that tell of some change, after which all is read again. */
  hints?: readonly Topic[];
  read: (server: Server, callback: (status: ResponseStatus, content?: Content) => void) => void;
  /** What a live change brings, or nothing where all has to be read again. */
  pick: (...delivery: never[]) => Content | undefined;
  show: (content: Content) => void;
  /** Nothing is known yet, and reading has failed. */
  onFailure: () => void;
};

/**
 * Something that a recorder holds, as a page shows it: read whenever the page is shown, and kept up to date for as long. What
 * was under way before the last reading counts for nothing.
 */
export class Followed<Content> {
  #reading: symbol | undefined;
  #isKnown = false;

  constructor(
    private readonly page: ConfigPage,
    private readonly subscriptions: SubscriptionManager,
    private readonly source: Source<Content>,
  ) {
    page.whileShown((until) => {
      this.#follow(until);
      subscribe(
        'serverLoaded',
        (id, isLoaded) => void (isLoaded && id === page.systemId && this.#follow(until)),
        until,
      );
    });
  }

  /** Reads everything at once, as after a change. Until the answer, older news are passed over. */
  readAgain(): void {
    const { system, isShown } = this.page;
    if (!system || !isShown) return; // the next showing reads everything
    const reading = Symbol('reading');
    this.#reading = reading;
    this.source.read(system.server, (status, content) => {
      if (this.#reading !== reading) return;
      this.#reading = undefined;
      if (!this.page.isShown) return;
      if (status.success && content !== undefined) this.#show(content);
      else if (!this.#isKnown) this.source.onFailure();
    });
  }

  #follow(until: AbortSignal): void {
    const { system } = this.page;
    if (!system) return;
    const { server } = system;
    this.readAgain();
    const hear: PublicationCallback = (_subscription, ...delivery) => {
      if (this.#reading || !this.page.isShown) return;
      const content = this.source.pick(...delivery);
      if (content === undefined) this.readAgain();
      else this.#show(content);
    };
    this.subscriptions.subscribeFn(this.source.topic, server, hear, this.source.ids);
    for (const hint of this.source.hints ?? []) {
      this.subscriptions.subscribeFn(hint, server, () => this.readAgain());
    }
    until.addEventListener('abort', () => this.subscriptions.unsubscribeFn(server), { once: true });
  }

  #show(content: Content): void {
    this.#isKnown = true;
    this.source.show(content);
  }
}
