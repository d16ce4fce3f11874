import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import type { Server } from '../../../api-v2/Server';
import { subscribe } from '../../core/bus';
import { getLoadedServers, getServersList, getSystem } from '../../state/queries';
import { state } from '../../state/state';
import { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { ConfigPage } from '../ConfigPage';

/** What systems report of themselves as a whole, for as long as a page with a list of them is shown. */
export class SystemStatuses {
  /** One of `serverStatus`, by the ids of systems. */
  readonly #known = new Map<string, number>();
  readonly #subscriptions: SubscriptionManager;
  readonly #onNews: (systemId: string) => void;

  /** @param onNews comes when a system has another status, name or version */
  constructor(page: ConfigPage, onNews: (systemId: string) => void) {
    this.#subscriptions = new SubscriptionManager(page.ending);
    this.#onNews = onNews;
    page.whileShown((until) => {
      for (const server of getServersList()) this.#follow(server);
      this.#read(getLoadedServers());
      subscribe(
        'serverLoaded',
        (id, isLoaded) => {
          const server = getSystem(id)?.server;
          if (!server) return;
          this.#follow(server);
          if (isLoaded) this.#read([server]);
        },
        until,
      );
      subscribe('serverLoggedOut', ({ server }) => this.#follow(server), until);
      until.addEventListener('abort', () => {
        for (const server of getServersList()) this.#subscriptions.unsubscribeFn(server);
      });
    });
  }

  /** Nothing is known of a system that isn't connected. */
  statusOf({ id }: Server): number | undefined {
    return getSystem(id)?.loaded ? this.#known.get(id) : undefined;
  }

  #read(servers: readonly Server[]): void {
    if (servers.length === 0) return;
    state.service?.getServersStatus((_status, statuses = []) => {
      for (const { server, serverStatus } of statuses) if (server) this.#take(server, serverStatus);
    }, servers);
  }

  #follow(server: Server): void {
    const { server: description, serverStatus } = pubSubTopic;
    this.#subscriptions.subscribeFn(description, server, () => this.#onNews(server.id));
    if (!getSystem(server.id)?.loaded) return;
    this.#subscriptions.subscribeFn(serverStatus, server, (_subscription, status: number) =>
      this.#take(server, status),
    );
  }

  #take({ id }: Server, status: number): void {
    this.#known.set(id, status);
    this.#onNews(id);
  }
}
