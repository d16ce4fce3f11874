import { setTimeout as sleep } from 'node:timers/promises';
import { withTimeout } from 'es-toolkit';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { Chromium } from '../Chromium';
import { type Figure, medianOf } from '../Figure';
import { Tab } from '../Tab';
import { Installation, PHONE, readProbe } from './Installation';
import type { Application } from './serveApplication';

/** Milliseconds that every answer takes. */
const LATENCY = 50;
/** Milliseconds for which the browser is still busy with the tab or the page before. */
const SETTLING_TIME = 500;
/** Milliseconds after which a page is taken for one that never comes. */
const PATIENCE = 30_000;
const RUNS = 15;
/** Not English, which alone needs no catalogue. */
const LANGUAGE = 'de-DE';

const FIRST_PAINT = `new Promise((resolve) => {
  const report = (paints) => resolve(paints.getEntries()[0].startTime);
  new PerformanceObserver(report).observe({ type: 'paint', buffered: true });
})`;

type TimedRequest = { url: string; start: number; end: number };
type FirstPage = { drawnAt: number; requests: TimedRequest[] };

/** Gives the tab for the next start. */
type Preparation = (used: Tab) => Promise<Tab>;

const STARTS: Record<string, Preparation> = {
  warm: async (used) => used,
  'new tab, empty cache': async (used) => {
    const tab = await openTab(used.browser);
    await used.send('Page.close'); // its process ends with it
    await tab.send('Network.clearBrowserCache');
    return tab;
  },
};

/** What the application itself adds to the time from the navigation to the first page, with one stored web service. */
export function measureFirstPage({ url }: Application): Promise<Figure[]> {
  return Installation.use({}, async (installation) => {
    await installation.addWebService(url);
    const { demo, profile } = installation;
    demo.delay('*', LATENCY);
    const browser = await Chromium.start({ profile }); // watched by Playwright, a start takes a sixth longer
    try {
      return await timeStarts(await openTab(browser), url, demo.url);
    } finally {
      await browser.close();
    }
  });
}

async function timeStarts(firstTab: Tab, application: string, service: string): Promise<Figure[]> {
  let tab = firstTab;
  await visit(tab, application, 'firstPage'); // fills the cache

  const figures: Figure[] = [];
  for (const [name, prepare] of Object.entries(STARTS)) {
    const runs: Record<'own' | 'waited' | 'bare', number>[] = [];
    for (let run = 0; run < RUNS; run++) {
      tab = await prepare(tab);
      const bare = await visit<number>(tab, `${application}error.html`, FIRST_PAINT); // how fast the machine is just now
      tab = await prepare(tab);
      const { drawnAt, requests } = await visit<FirstPage>(tab, application, 'firstPage');
      const waited = timeOfAnswers(requests, service);
      runs.push({ own: drawnAt - waited, waited, bare });
    }
    const median = (part: keyof (typeof runs)[number]) => medianOf(runs.map((run) => run[part]));
    figures.push({
      name: `time to the first page beyond that of its requests: ${name}`,
      value: median('own'),
      limit: 300,
      unit: 'ms',
      beside: `requests ${median('waited').toFixed()} ms, a bare page ${median('bare').toFixed()} ms`,
    });
  }
  return figures;
}

async function openTab(browser: Chromium): Promise<Tab> {
  const tab = await Tab.open(browser, PHONE);
  await tab.send('Emulation.setUserAgentOverride', { userAgent: '', acceptLanguage: LANGUAGE });
  await tab.send('Page.enable');
  await tab.send('Page.addScriptToEvaluateOnNewDocument', { source: await readProbe('start/firstPage') });
  return tab;
}

/** Goes to a page, and gives what an expression comes to there. */
async function visit<Result>(tab: Tab, url: string, expression: string): Promise<Result> {
  await sleep(SETTLING_TIME);
  await tab.goto(url);
  return withTimeout(() => tab.evaluate<Result>(expression), PATIENCE);
}

/**
 * For how long some request to the web service was under way, up to the answer to the log-in: nobody waits for what
 * follows that. A request's time includes its preflight, and time that two of them share counts once.
 */
function timeOfAnswers(requests: readonly TimedRequest[], service: string): number {
  const { host } = new URL(service); // it may be tried with another protocol
  const asked = requests.filter(({ url }) => new URL(url).host === host);
  const login = asked.find(({ url }) => url === service + urls.login);
  if (!login) throw new Error('The first page came without a log-in.');

  let time = 0;
  let countedUntil = 0;
  for (const { start, end } of asked) {
    const from = Math.max(start, countedUntil);
    countedUntil = Math.max(countedUntil, Math.min(end, login.end));
    time += Math.max(0, countedUntil - from);
  }
  return time;
}
