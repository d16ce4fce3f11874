import type { Page } from 'playwright';
import { type Dice, diceFor, pick } from '../../../demo/pictures/dice';
import { waitFor } from '../../../test/node/engines/waitFor';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { type ClientSite, publish } from '../ClientSite';

/** Milliseconds in which all that is ending has ended. */
const PATIENCE = 15_000;

/** Milliseconds after which nothing more comes of an answer. */
const QUIET_TIME = 500;

/** What opens a session, and what ends most of them. */
const HELD = [urls.metadata, urls.search, urls.thumbnail, urls.videoexport, urls.logout] as const;

/** The range that is searched, so that the user seeks in it, and how a search begins. */
const PREPARE = `(() => {
  KZ.subscribe('searchMetadataRetrieved', (metadata, start, end) => {
    globalThis.range = { start: +start, end: +end };
  });
  globalThis.search = (system, first, minutes, isServerTime) => {
    const { instance } = KZ.controller.state.serversInfo[system];
    const end = new Date(Math.floor(Date.now() / 1000 - 600) * 1000);
    const cameras = instance.cameras.slice(first, first + 3);
    const start = new Date(end - minutes * 60000);
    KZ.publish('retrieveSearchMetadata', instance.server, cameras, [], start, end, isServerTime);
  };
  globalThis.seek = (part, startsPlaying) => {
    if (!globalThis.range) return;
    KZ.publish('setSearchPosition', new Date(range.start + part * (range.end - range.start)), startsPlaying);
  };
})()`;

/** One user who searches, seeks, shifts, switches and exports by chance, as the same seed has it every time. */
export class SessionWalk {
  /** How often there was more than one session of a kind at rest, or any after the end. */
  failures = 0;

  private constructor(
    private readonly site: ClientSite,
    private readonly page: Page,
    private readonly seed: string,
  ) {}

  static async start(site: ClientSite, seed: string): Promise<SessionWalk> {
    const context = await site.openContext();
    const page = await context.newPage();
    await site.connectAll(page);
    site.demo.endSessions(); // what an earlier user has left is counted already
    site.demo.forgetRequests();
    await publish(page, 'modeChange', 'search');
    await page.locator('#SearchButton').waitFor();
    await page.evaluate(PREPARE);
    return new SessionWalk(site, page, seed);
  }

  async step(number: number): Promise<void> {
    const dice = diceFor(this.seed, number);
    if (dice(0) < 0.3) this.site.demo.seizeOne(pick(dice, 1, HELD));
    await this.page.evaluate(chooseAct(dice));
    if (dice(2) < 0.3) this.#releaseAll();
    if (dice(3) < 0.5) await this.page.waitForTimeout(400 * dice(4)); // or the next step comes before any answer
  }

  /** Lets everything be answered, and expects at most so many sessions of each kind. */
  async rest(after: string, most: number): Promise<void> {
    this.#releaseAll();
    const isAtRest = () => Object.values(this.#countOpen()).every((count) => count <= most);
    await waitFor('an end of all that is ending', isAtRest, PATIENCE).catch(() => {
      this.failures += 1;
      console.log(`After ${after} of ${this.seed}:`, this.#countOpen());
    });
  }

  async logOut(): Promise<void> {
    await this.page.evaluate(`for (const { instance } of KZ.controller.state.serversInfo) {
      KZ.publish('logoutServer', instance.server.id);
    }`);
  }

  /** A page that is gone can't end what it has never been told of, so all is answered first. */
  async leave(): Promise<void> {
    this.#releaseAll();
    const listRequests = () => HELD.flatMap((path) => this.site.demo.requests(path));
    await waitFor('all answers', async () => {
      const { length } = listRequests();
      await this.page.waitForTimeout(QUIET_TIME); // one answer may lead to the next request
      await this.page.evaluate('new Promise((resolve) => requestIdleCallback(resolve))');
      const requests = listRequests();
      return requests.length === length && requests.every(({ endedAt }) => endedAt !== undefined);
    });
    await this.page.goto('about:blank');
  }

  /** Closes the page, and gives how many sessions were ended, and how many of them more than once. */
  async end(): Promise<{ ended: number; repeated: number }> {
    await this.page.context().close();
    const { demo } = this.site;
    const ended = [
      ...demo.requests(urls.logout).map(({ query, form }) => new Map([...query, ...form]).get('s')),
      ...demo
        .requests(urls.videoexport)
        .map(({ query, form }) => new Map([...query, ...form]))
        .filter((fields) => fields.get('action') === 'finish')
        .map((fields) => fields.get('export')),
    ];
    const { size } = new Set(ended);
    return { ended: size, repeated: ended.length - size };
  }

  #countOpen() {
    const { demo } = this.site;
    return { ...demo.openSearches(), exports: demo.openExports() };
  }

  #releaseAll(): void {
    for (const path of HELD) this.site.demo.release(path);
  }
}

function chooseAct(dice: Dice): string {
  const startsPlaying = dice(6) < 0.5;
  return pick(dice, 5, [
    `search(${dice(7) < 0.5 ? 0 : 1}, ${Math.floor(2 * dice(8))}, ${5 + Math.floor(120 * dice(9))}, ${startsPlaying})`,
    `search(0, ${Math.floor(10 * dice(8))}, 60, false)`,
    `seek(${dice(7)}, ${startsPlaying})`,
    `seek(${dice(7)}, ${startsPlaying})`,
    `KZ.publish('shiftSearch', '${startsPlaying ? 'shiftLeft' : 'shiftRight'}')`,
    `KZ.publish('zoomSearch', ${startsPlaying})`,
    `KZ.publish('searchModeChange', '${startsPlaying ? 'timeline' : 'thumbnail'}')`,
    `KZ.publish('searchModeChange', '${startsPlaying ? 'timeline' : 'thumbnail'}')`,
    `KZ.publish('modeChange', '${startsPlaying ? 'live' : 'configuration'}')`,
    "KZ.publish('modeChange', 'search')",
    "KZ.publish('modeChange', 'search')",
    `KZ.publish('changePlayState', '${startsPlaying ? 'play' : 'pause'}')`,
    "KZ.publish('startVideoExport', 'mp4')",
    "KZ.publish('endVideoExport')",
  ]);
}
