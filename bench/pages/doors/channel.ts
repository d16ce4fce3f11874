import '../pendingTimers';
import type * as Library from '../../../www/scripts/api-v2';

/** A host page: it has loaded the library as a script. */
declare const KZWEB2: typeof Library;

type TopicName = keyof typeof Library.pubSubTopic;

type Subscriber = {
  name: TopicName;
  subscription?: Library.Subscription;
  isWanted: boolean;
  /** How often it has heard of each mark. */
  heard: Record<string, number>;
};

/** Marks lie in the arguments themselves, in their elements, or in the members of those. */
function findMarks(publication: readonly unknown[]): string[] {
  const near = publication.flatMap((part) => (Array.isArray(part) ? part : [part]));
  const all = near.flatMap((part) => (part && typeof part === 'object' ? Object.values(part) : [part]));
  const marks = all.map(String).filter((text) => /^9\d{6}$/.test(text));
  return [...new Set(marks)];
}

/** Subscribes and leaves as it is told, and keeps count of what it hears. */
class Subscribers {
  /** Promises that nobody has settled. */
  waiting = 0;
  readonly #all: Subscriber[] = [];
  readonly #handler: Library.SubscriptionHandler;
  readonly #server: Library.Server;
  readonly #camera: string;

  constructor(handler: Library.SubscriptionHandler, server: Library.Server, camera: string) {
    this.#handler = handler;
    this.#server = server;
    this.#camera = camera;
  }

  /** Gives the code of the refusal, if any. */
  async subscribe(name: TopicName): Promise<number> {
    const subscriber: Subscriber = { name, isWanted: false, heard: {} };
    const hear = (_subscription: Library.Subscription, ...publication: unknown[]) => {
      for (const mark of findMarks(publication)) subscriber.heard[mark] = (subscriber.heard[mark] ?? 0) + 1;
    };
    const topic = KZWEB2.pubSubTopic[name];
    const ids = topic.idTypes.length > 0 ? [this.#camera] : [];
    this.#all.push(subscriber);
    try {
      subscriber.subscription = await this.#wait(
        this.#handler.subscribe(topic, this.#server, hear, { acknowledge: true }, ids),
      );
      subscriber.isWanted = true;
      return 0;
    } catch (refusal) {
      return (refusal as Library.ResponseStatus).errorCode;
    }
  }

  /** Ends all subscriptions of a topic. One that is refused stays wanted. */
  leave(name: TopicName): void {
    for (const subscriber of this.#wanted().filter((wanted) => wanted.name === name)) {
      if (!subscriber.subscription) continue;
      subscriber.isWanted = false;
      this.#wait(this.#handler.unsubscribe(subscriber.subscription)).catch(() => {
        subscriber.isWanted = true;
      });
    }
  }

  /** The topics that somebody wants. */
  topics(): string[] {
    return [...new Set(this.#wanted().map(({ subscription }) => subscription?.topic ?? ''))].sort();
  }

  count(): number {
    return this.#wanted().length;
  }

  /** How many have not heard of a mark exactly as often as they should: once, or never when they have left. */
  countWrong(mark: string): number {
    return this.#all.filter(({ isWanted, heard }) => (heard[mark] ?? 0) !== Number(isWanted)).length;
  }

  close(): void {
    this.#handler.close();
  }

  #wanted(): Subscriber[] {
    return this.#all.filter(({ isWanted }) => isWanted);
  }

  async #wait<Result>(promise: Promise<Result>): Promise<Result> {
    this.waiting++;
    return promise.finally(() => this.waiting--);
  }
}

/** Gives the page `overSocket` and `byPolling`, each a crowd of subscribers to the first recorder of a web service. */
async function connect(url: string, camera: string): Promise<void> {
  const service = new KZWEB2.Service(url);
  service.ignoreXss = true;
  const server = await new Promise<Library.Server>((resolve, reject) =>
    service.getServers((_, servers) =>
      servers?.[0] ? resolve(servers[0]) : reject(new Error('No recorder')),
    ),
  );
  await new Promise((resolve) =>
    service.websocket.getConfig((_, config) => service.websocket.init(resolve, config)),
  );
  const polling = () => new Subscribers(new KZWEB2.LegacyWebSocketHandler(service), server, camera);
  Object.assign(window, {
    overSocket: new Subscribers(service.websocket, server, camera),
    byPolling: polling(),
    fewByPolling: polling(),
  });
}

Object.assign(window, { connect });
document.title = 'ready';
