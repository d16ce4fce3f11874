import { mapValues, range } from 'es-toolkit';
import type { Page } from 'playwright';
import type { LoggedRequest, RecorderName } from '../../demo/steering';
import { PATIENCE } from '../../test/node/engines/waitFor';
import { writeCameraAddress } from '../../www/scripts/advanced/address/writeAddress';
import { pages } from '../../www/scripts/api-v2/head/pages';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { begin } from '../begin';
import { type Figure, medianOf } from '../Figure';
import { ClientSite, type KnownSystem } from './ClientSite';

/** `RUNS=2` is a short run. */
const RUNS = Number(process.env.RUNS ?? 9);

/** Milliseconds that each reply takes. */
const LATENCY = 50;

const SYSTEMS = 20;

const many = (name: RecorderName) => range(SYSTEMS / 2).map(() => name);

/** How long a start with many systems takes, against that with one. */
export async function measureStarts(folder: string): Promise<Figure[]> {
  const sites = {
    open: await Returning.start(folder, ['warehouse']),
    locked: await Returning.start(folder, ['northGate']),
    many: await Returning.start(folder, [...many('warehouse'), ...many('northGate')]),
  };
  try {
    begin();
    return [
      ...(await compare('live mode', sites.open, sites.many, () => LIVE)),
      ...(await compare('the screen of an address', sites.open, sites.many, (site) =>
        site.findScreen(false),
      )),
      ...(await compare('an address behind a log-in', sites.locked, sites.many, (site) =>
        site.findScreen(true),
      )),
      await measureLoading(sites.many),
    ];
  } finally {
    await Promise.all(Object.values(sites).map(({ site }) => site.stop()));
  }
}

/** What is opened, and how many elements of which kind tell that it is there. */
type Goal = { address: string; selector: string; count: number };

const LIVE: Goal = { address: '', selector: '#live[aria-pressed="true"]', count: 1 };

/** Every system has a list of its cameras. */
const ALL_LOADED: Goal = { address: '', selector: '.LiveList', count: SYSTEMS };

async function compare(
  what: string,
  one: Returning,
  many: Returning,
  findGoal: (site: Returning) => Goal,
): Promise<Figure[]> {
  const times = { one: [] as number[], many: [] as number[], silent: [] as number[] };
  for (let run = 0; run < RUNS; run++) {
    times.one.push(await one.time(findGoal(one)));
    times.many.push(await many.time(findGoal(many)));
    times.silent.push(await many.besideSilence(() => many.time(findGoal(many))));
  }
  const medians = mapValues(times, medianOf);
  const figure = (name: string, time: number): Figure => ({
    name: `time to ${what} with ${name}, against one system`,
    value: time / medians.one,
    limit: 1.2,
    unit: '×',
    beside: `${time.toFixed(0)} and ${medians.one.toFixed(0)} ms`,
  });
  return [
    figure(`${SYSTEMS} systems`, medians.many),
    figure(`${SYSTEMS} systems, one of them silent`, medians.silent),
  ];
}

async function measureLoading(returning: Returning): Promise<Figure> {
  const runs = [];
  for (let run = 0; run < RUNS; run++) runs.push(await returning.timeLoading());
  const loading = medianOf(runs.map(({ client }) => client));
  const bare = medianOf(runs.map(({ loop }) => loop));
  return {
    name: `time to load ${SYSTEMS} systems, against the same requests in a bare loop`,
    value: loading / bare,
    limit: 1.3,
    unit: '×',
    beside: `${loading.toFixed(0)} and ${bare.toFixed(0)} ms`,
  };
}

/** A user who has connected all systems at an earlier visit. */
export class Returning {
  private constructor(
    readonly site: ClientSite,
    private readonly page: Page,
    private readonly systems: readonly KnownSystem[],
  ) {}

  static async start(folder: string, recorders: readonly RecorderName[]): Promise<Returning> {
    const site = await ClientSite.start(folder, { recorders });
    const page = await site.context.newPage();
    const systems = await site.connectAll(page);
    site.demo.delay('*', LATENCY);
    const returning = new Returning(site, page, systems);
    await returning.time({ ...ALL_LOADED, count: systems.length }); // the browser keeps the compiled scripts
    return returning;
  }

  /** All cameras of the last system of a kind. */
  findScreen(needsLogin: boolean): Goal {
    const system = this.systems.findLast((one) => one.needsLogin === needsLogin);
    if (!system) throw new Error('There is no such system.');
    const cameras = system.cameras.map(({ id }) => id);
    const address = `#${writeCameraAddress(system.id, cameras)}`;
    // A panel's label has its number, and then what it shows.
    return { address, selector: '.VideoPanel[aria-label*=", "]', count: cameras.length };
  }

  /** Milliseconds from the navigation until the goal is seen. */
  async time({ address, selector, count }: Goal): Promise<number> {
    await this.site.leave(this.page);
    await this.page.goto(this.site.address + address, { waitUntil: 'commit' });
    return this.page.evaluate<number>(`new Promise((resolve, reject) => {
      setTimeout(() => reject(new Error('The page has not come that far.')), ${PATIENCE});
      const look = () => {
        if (document.querySelectorAll(${JSON.stringify(selector)}).length >= ${count}) resolve(performance.now());
      };
      new MutationObserver(look).observe(document, { subtree: true, childList: true, attributes: true });
      look();
    })`);
  }

  /** One of the open systems never answers meanwhile, and not the one that an address names. */
  async besideSilence<Result>(work: () => Promise<Result>): Promise<Result> {
    const { demo } = this.site;
    const silent = this.systems.find(({ needsLogin }) => !needsLogin);
    const requests = { path: '*', recorder: silent?.id ?? '' };
    demo.hold(requests);
    const result = await work();
    demo.release(requests);
    return result;
  }

  /** Milliseconds from the first request to a system until all are loaded, and those of a loop that does no more than ask. */
  async timeLoading(): Promise<{ client: number; loop: number }> {
    const { demo } = this.site;
    await this.site.leave(this.page);
    demo.forgetRequests();
    const end = await this.time(ALL_LOADED);
    const requests = demo.requests().filter(isNeeded);
    const start = await this.page.evaluate<number>(`Math.min(
      ...performance.getEntriesByType('resource')
        .filter(({ name }) => ${JSON.stringify(NEEDED)}.some((path) => name.includes(path)))
        .map(({ startTime }) => startTime),
    )`);
    const loop = await this.#sendAgain(requests);
    demo.endSessions();
    return { client: end - start, loop };
  }

  /** From a browser of its own, whose connections are free. */
  async #sendAgain(requests: readonly LoggedRequest[]): Promise<number> {
    const context = await this.site.openContext();
    const page = await context.newPage();
    await page.goto(`${this.site.demo.url}${pages.license}`);
    const sent = requests.map(({ method, path, query, form }) => ({
      method,
      url: `${path}?${new URLSearchParams(query)}`,
      headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
      ...(method === 'POST' && { body: `${new URLSearchParams(form)}` }),
    }));
    const time = await page.evaluate<number>(`(async () => {
      const waiting = ${JSON.stringify(sent)}.values();
      const send = async () => {
        for (const { url, ...request } of waiting) await (await fetch(url, request)).text();
      };
      const start = performance.now();
      await Promise.all([send(), send(), send(), send()]);
      return performance.now() - start;
    })()`);
    await context.close();
    return time;
  }
}

/** Without the answers to these, a system isn't loaded. */
const NEEDED: readonly string[] = [urls.login, urls.getCameraList, urls.trigger];
const isNeeded = ({ path }: LoggedRequest) => NEEDED.includes(path);
