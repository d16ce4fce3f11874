import { steadyNow } from '@brinmoor/chain/steadyNow';
import type { Server } from '../../../api-v2/Server';
import type { ServerStatus } from '../../../api-v2/server/statusRecords';
import { withoutSilent } from '../../../api-v2/server/withoutSilent';
import { subscribe } from '../../core/bus';
import { getLoadedServers, getSystem } from '../../state/queries';
import { ask } from '../../systems/ask';
import { checkSession } from '../../systems/keepAlive';
import type { ConfigPage } from '../ConfigPage';

/** Milliseconds between two questions to all systems. */
const PERIOD = 5000;
/** Milliseconds for which an answer counts. By then, the next two have stayed away. */
const LIFETIME = 3 * PERIOD;

/** One of `serverStatus`, and when it was asked for. */
type Known = { readonly status: number; readonly askedAt: number };

/** What systems report of themselves as a whole, for as long as somebody looks at a page with a list of them. */
export class SystemStatuses {
  /** By the ids of systems. */
  readonly #known = new Map<string, Known>();
  readonly #page: ConfigPage;
  readonly #onNews: (systemId: string) => void;
  /** Whether the question to all systems has yet to be answered. */
  #isAsking = false;
  /** Whether each system has been checked since all of them have last answered together. */
  #areChecked = false;

  /** @param onNews comes when a system has another status, or none any more */
  constructor(page: ConfigPage, onNews: (systemId: string) => void) {
    this.#page = page;
    this.#onNews = onNews;
    page.whileShown((until) => {
      const look = () => void this.#askAll();
      look();
      const timer = setInterval(look, PERIOD);
      until.addEventListener('abort', () => clearInterval(timer));
      document.addEventListener('visibilitychange', look, { signal: until });
      subscribe(
        'serverLoaded',
        (id, isLoaded) => {
          const system = isLoaded && getSystem(id);
          if (system) void this.#ask([system.server]);
        },
        until,
      );
    });
  }

  /** Nothing is known of a system that isn't connected, or has fallen silent. */
  statusOf({ id }: Server): number | undefined {
    return getSystem(id)?.loaded ? this.#known.get(id)?.status : undefined;
  }

  async #askAll(): Promise<void> {
    this.#forgetOld();
    const servers = withoutSilent(getLoadedServers());
    if (this.#isAsking || document.hidden || !this.#page.isShown || servers.length === 0) return;
    this.#isAsking = true;
    const timer = setTimeout(() => this.#check(servers), PERIOD);
    const isAnswered = await this.#ask(servers);
    clearTimeout(timer);
    this.#isAsking = false;
    if (isAnswered) this.#areChecked = false;
    else if (withoutSilent(servers).length < servers.length) void this.#askAll();
    else this.#check(servers);
  }

  /** One that hangs, or has lost its session, keeps the answer of all others away, until it is known which one that is. */
  #check(servers: readonly Server[]): void {
    if (this.#areChecked || !this.#page.isShown) return;
    this.#areChecked = true;
    for (const { id } of servers) {
      const system = getSystem(id);
      if (system) void checkSession(system);
    }
  }

  /** @returns whether there was an answer */
  async #ask(servers: readonly Server[]): Promise<boolean> {
    let askedAt = 0;
    const isWanted = () => {
      askedAt = steadyNow(); // a question may have waited for its turn as long as an answer counts
      return this.#page.isShown;
    };
    const answer = await ask<[ServerStatus[]]>('detail', isWanted, (callback) =>
      servers[0]?.service.getServersStatus(callback, servers),
    );
    const [{ success } = { success: false }, statuses = []] = answer ?? [];
    for (const { server, serverStatus } of statuses)
      if (server) this.#take(server, { status: serverStatus, askedAt });
    return success;
  }

  #take({ id }: Server, told: Known): void {
    const known = this.#known.get(id);
    if (known && known.askedAt > told.askedAt) return;
    this.#known.set(id, told);
    if (known?.status !== told.status) this.#onNews(id);
  }

  #forgetOld(): void {
    const now = steadyNow();
    for (const [id, { askedAt }] of this.#known) {
      if (now - askedAt < LIFETIME) continue;
      this.#known.delete(id);
      this.#onNews(id);
    }
  }
}
