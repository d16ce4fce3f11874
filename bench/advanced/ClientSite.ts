import { setTimeout as sleep } from 'node:timers/promises';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright';
import { DemoService } from '../../demo/DemoService';
import type { DemoOptions } from '../../demo/steering';
import { findChromium } from '../../scripts/chromium.mjs';
import { waitFor } from '../../test/node/engines/waitFor';
import { pages } from '../../www/scripts/api-v2/head/pages';
import { DESKTOP } from '../Chromium';

/** Known to the recorders that want a log-in. */
export const OPERATOR = { username: 'operator', password: 'pä ss&1' };

/** Milliseconds in which the web service hears what a page sends at its end. */
const RESTING_TIME = 300;

/** What the page knows of a system. */
export type KnownSystem = {
  id: string;
  needsLogin: boolean;
  isLoaded: boolean;
  cameras: { id: string; name: string }[];
};

const KNOWN_SYSTEMS = `(globalThis.KZ?.controller?.state.serversInfo ?? []).map(({ instance }) => ({
  id: instance.server.id,
  needsLogin: instance.server.loginRequired,
  isLoaded: instance.loaded,
  cameras: instance.cameras.map(({ id, name }) => ({ id: String(id), name })),
}))`;

/** A demo web service that serves the built browser client, and a browser to open it with. */
export class ClientSite {
  private constructor(
    readonly demo: DemoService,
    readonly browser: Browser,
    /** Keeps what its user has chosen, for all of its pages. */
    readonly context: BrowserContext,
  ) {}

  /** @param folder where the client was built */
  static async start(folder: string, options: DemoOptions): Promise<ClientSite> {
    const demo = await DemoService.start(options);
    demo.setWebRoot(folder);
    demo.setNaturalEvents(false);
    const browser = await chromium.launch({ executablePath: findChromium() });
    return new ClientSite(demo, browser, await openContext(browser));
  }

  /** Starts one, gives it to `measure`, and ends it. */
  static async use<Result>(
    folder: string,
    options: DemoOptions,
    measure: (site: ClientSite) => Promise<Result>,
  ): Promise<Result> {
    const site = await ClientSite.start(folder, options);
    try {
      return await measure(site);
    } finally {
      await site.stop();
    }
  }

  get address(): string {
    return this.demo.url + pages.advanced;
  }

  /** A user who has never been here. */
  openContext(): Promise<BrowserContext> {
    return openContext(this.browser);
  }

  /** Connects every system, as the user's choices then have it at the next start. */
  async connectAll(page: Page): Promise<KnownSystem[]> {
    await page.goto(this.address);
    const systems = await waitFor('the list of systems', async () => {
      const listed = await listSystems(page);
      return listed.length > 0 ? listed : undefined;
    });
    for (const { id, needsLogin } of systems) {
      const login = needsLogin ? Object.values(OPERATOR) : [];
      await publish(page, needsLogin ? 'loginWithCredentials' : 'loadServer', id, ...login);
    }
    const connected = await waitFor('all systems', async () => {
      const listed = await listSystems(page);
      return listed.every(({ isLoaded }) => isLoaded) ? listed : undefined;
    });
    await this.#keepChoices(page);
    return connected;
  }

  /** The vault takes its time for the log-ins, and what it doesn't have when the page is left is unknown at the next start. */
  async #keepChoices(page: Page): Promise<void> {
    const askedAt = await page.evaluate<number>(`{
      KZ.publish('updateLocalStorage', KZ.controller.state.localStorageInfo);
      Date.now();
    }`);
    const readTime = () => page.evaluate<number>(`JSON.parse(localStorage.tokensStored ?? '[0]')[0]`);
    await waitFor('the stored log-ins', async () => (await readTime()) >= askedAt);
  }

  /** Leaves the page, and waits until nothing is under way for it any more. */
  async leave(page: Page): Promise<void> {
    await page.goto('about:blank');
    await sleep(RESTING_TIME);
    await waitFor('the last answers', () => this.demo.requests().every(({ endedAt }) => endedAt));
    this.demo.endSessions(); // nobody ends those whose log-in was answered too late
  }

  async stop(): Promise<void> {
    await this.browser.close();
    await this.demo.stop();
  }
}

const openContext = (browser: Browser) => browser.newContext({ viewport: DESKTOP, locale: 'en-US' });

export const listSystems = (page: Page): Promise<KnownSystem[]> => page.evaluate(KNOWN_SYSTEMS);

/** Says something on the page's message bus. */
export const publish = (page: Page, name: string, ...args: unknown[]): Promise<void> =>
  page.evaluate(`KZ.publish(...${JSON.stringify([name, ...args])})`);
