import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser, BrowserContextOptions, Page } from 'playwright';
import { DemoService } from '../../demo/DemoService';
import { depot } from '../../demo/site/depot';
import { oldMill } from '../../demo/site/oldMill';
import type { RecorderName } from '../../demo/steering';
import { waitFor } from '../../test/node/engines/waitFor';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { readProbe } from '../start/Installation';
import type { Application } from '../start/serveApplication';
import { type ClientName, clients } from './clients';
import { compareDescriptions, describePage } from './describePage';

/** Milliseconds between two polled pictures: whether they move shows as well at a few in a second. */
export const PICTURE_DELAY = 500;

/** How many further recorders hang. `HANGING=0` is kinder. */
const HANGING = Number(process.env.HANGING ?? 2);

/** Milliseconds between two looks at a page, each of which keeps it busy. */
const PAUSE = 500;

/** Milliseconds after which a page that says the same is taken for whole. */
const CALM = 2500;

/** Milliseconds until then, on a machine that does much else. */
const PATIENCE = 120_000;

/** Whether every panel that has a picture plays; those without one aren't described. */
const isPlaying = (lines: readonly string[]) =>
  lines.some((line) => line.endsWith(': moving')) && !lines.some((line) => line.endsWith(': still'));

/** What each page says when all is well, by its name. */
export type Descriptions = ReadonlyMap<string, readonly string[]>;

/** A client with a web service of its own, on which it is alone. */
export class Visit {
  private constructor(
    readonly client: ClientName,
    readonly demo: DemoService,
    readonly page: Page,
  ) {}

  /**
   * Opens the client, arranges it and gives it to `act`.
   * @param others recorders that the web service has besides the two that are looked at
   */
  static async use<Result>(
    browser: Browser,
    { url, folder }: Pick<Application, 'url' | 'folder'>,
    client: ClientName,
    act: (visit: Visit) => Promise<Result>,
    others: readonly RecorderName[] = [],
  ): Promise<Result> {
    const { address, arrange } = clients[client];
    const recorders: RecorderName[] = ['depot', 'oldMill', ...others];
    const demo = await DemoService.start({ recorders, hangingRecorders: HANGING });
    demo.setWebRoot(folder);
    demo.setNaturalEvents(false);
    for (const { id, cameras } of [depot(), oldMill()])
      for (const camera of cameras) demo.setCameraStatus(id, camera.id, { motion: false });
    demo.limitFormats('jpeg', 'transcodedJpeg'); // a busy machine shows fewer of these, but no H.264 at all
    demo.delay(urls.video, PICTURE_DELAY);
    try {
      return await Visit.#open(browser, client, demo, address(demo, url), async (visit) => {
        await arrange(visit.page, recorders.length);
        return act(visit);
      });
    } finally {
      await demo.stop();
    }
  }

  /** Opens a client in a window of its own, with what it has stored, if anything. */
  static async #open<Result>(
    browser: Browser,
    client: ClientName,
    demo: DemoService,
    address: string,
    act: (visit: Visit) => Promise<Result>,
    storageState?: BrowserContextOptions['storageState'],
  ): Promise<Result> {
    const { viewport, store } = clients[client];
    const options = { viewport, locale: 'en-US', reducedMotion: 'reduce', storageState } as const;
    const context = await browser.newContext(options);
    try {
      await context.addInitScript(store(demo));
      for (const probe of ['panels', 'untouched'])
        await context.addInitScript(await readProbe(`healing/${probe}`));
      const page = await context.newPage();
      await page.goto(address);
      return await act(new Visit(client, demo, page));
    } finally {
      await context.close();
    }
  }

  /**
   * Opens the client a second time, as it would start now at an address. It gets a copy of what is stored: windows that
   * share theirs tell each other what they find out.
   */
  async withFresh<Result>(
    browser: Browser,
    address: string,
    act: (fresh: Visit) => Promise<Result>,
  ): Promise<Result> {
    const { client, demo, page } = this;
    return Visit.#open(browser, client, demo, address, act, await page.context().storageState());
  }

  /** Starts the client anew; `before` happens while it is closed. */
  async restart(before: () => void = () => {}): Promise<void> {
    const address = this.page.url(); // which holds the screen, in one of the clients
    await this.page.goto('about:blank');
    before();
    await this.page.goto(address, { waitUntil: 'commit' });
  }

  async open(name: string): Promise<void> {
    const pages: Readonly<Record<string, (page: Page) => Promise<unknown>>> = clients[this.client].pages;
    await pages[name]?.(this.page);
  }

  /** What the open page says once it says nothing new any more. A page with video isn't there before all of that plays. */
  async rest(hasVideo: boolean): Promise<readonly string[]> {
    let last: readonly string[] = [];
    let since = Date.now();
    return waitFor(
      'a page at rest',
      async () => {
        const now = await describePage(this.page);
        if (compareDescriptions(last, now).length > 0 || (hasVideo && !isPlaying(now))) since = Date.now();
        last = now;
        if (Date.now() - since > CALM) return now;
        await sleep(PAUSE);
        return undefined;
      },
      PATIENCE,
    );
  }

  /** Starts anew, goes through all pages, and gives what they say. `onRead` hears of each one before that is left. */
  async readAll(onRead: (name: string) => Promise<void>): Promise<Descriptions> {
    const descriptions = new Map<string, readonly string[]>();
    await this.rest(true);
    await this.restart();
    for (const name of Object.keys(clients[this.client].pages)) {
      if (descriptions.size > 0) await this.open(name);
      descriptions.set(name, await this.rest(descriptions.size === 0));
      await onRead(name);
    }
    return descriptions;
  }

  /** Waits until the open page says what it should. Otherwise, it gives what differs. */
  async compare(wanted: readonly string[], deadline: number): Promise<string[]> {
    for (;;) {
      const differences = compareDescriptions(wanted, await describePage(this.page));
      if (differences.length === 0 || Date.now() > deadline) return differences;
      await sleep(PAUSE);
    }
  }
}
