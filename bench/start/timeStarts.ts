import { setTimeout as sleep } from 'node:timers/promises';
import { withTimeout } from 'es-toolkit';
import { begin } from '../begin';
import type { Chromium } from '../Chromium';
import { medianOf } from '../Figure';
import { Tab } from '../Tab';
import { PHONE } from './Installation';

/** Milliseconds that every answer of the web service takes meanwhile. */
export const LATENCY = 50;
/** Milliseconds for which the browser is still busy with the tab or the page before. */
const SETTLING_TIME = 500;
/** Milliseconds after which a page is taken for one that never comes. */
const PATIENCE = 30_000;
/** Not English, which alone needs no catalogue. */
const LANGUAGE = 'de-DE';

const FIRST_PAINT = `new Promise((resolve) => {
  const report = (paints) => resolve(paints.getEntries()[0].startTime);
  new PerformanceObserver(report).observe({ type: 'paint', buffered: true });
})`;

export type TimedRequest = { url: string; start: number; end: number };

/** What a start has shown when, on the page's own clock, and for how long it has waited for answers. */
export type Start = { drawnAt: number; waited: number };

type Timing = Record<'own' | 'waited' | 'bare', number>;

type Experiment = {
  browser: Chromium;
  application: string;
  /** Run before the page's own. */
  scripts: readonly string[];
  runs: number;
  /** Comes to what `read` takes, in a page that has just begun to load. */
  expression: string;
};

/**
 * The medians of many starts, warm ones and such with a new tab and an empty cache: what is the application's own, what
 * was waited for, and what a bare page takes on this machine just now.
 */
export async function timeStarts<Seen>(
  { browser, application, scripts, runs, expression }: Experiment,
  read: (seen: Seen) => Start,
): Promise<Record<'warm' | 'cold', Timing>> {
  let tab = await openTab(browser, scripts);
  await visit(tab, application, expression); // fills the cache
  begin();

  const timeAll = async (prepare: () => Promise<void>): Promise<Timing> => {
    const timings: Timing[] = [];
    for (let run = 0; run < runs; run++) {
      await prepare();
      const bare = await visit<number>(tab, `${application}error.html`, FIRST_PAINT);
      await prepare();
      const { drawnAt, waited } = read(await visit<Seen>(tab, application, expression));
      timings.push({ own: drawnAt - waited, waited, bare });
    }
    const median = (part: keyof Timing) => medianOf(timings.map((timing) => timing[part]));
    return { own: median('own'), waited: median('waited'), bare: median('bare') };
  };
  return {
    warm: await timeAll(async () => undefined),
    cold: await timeAll(async () => {
      const used = tab;
      tab = await openTab(browser, scripts);
      await used.send('Page.close'); // its process ends with it
      await tab.send('Network.clearBrowserCache');
    }),
  };
}

export const describeTiming = ({ waited, bare }: Timing): string =>
  `requests ${waited.toFixed()} ms, a bare page ${bare.toFixed()} ms`;

async function openTab(browser: Chromium, scripts: readonly string[]): Promise<Tab> {
  const tab = await Tab.open(browser, PHONE);
  await tab.send('Emulation.setUserAgentOverride', { userAgent: '', acceptLanguage: LANGUAGE });
  await tab.send('Page.enable');
  for (const source of scripts) await tab.send('Page.addScriptToEvaluateOnNewDocument', { source });
  return tab;
}

/** Goes to a page, and gives what an expression comes to there. */
async function visit<Result>(tab: Tab, url: string, expression: string): Promise<Result> {
  await sleep(SETTLING_TIME);
  await tab.goto(url);
  return withTimeout(() => tab.evaluate<Result>(expression), PATIENCE);
}

/** For how long some of these requests were under way until a moment. Time that two of them share counts once. */
export function timeUnderWay(requests: readonly TimedRequest[], until: number): number {
  let time = 0;
  let countedUntil = 0;
  for (const { start, end } of requests.toSorted((one, other) => one.start - other.start)) {
    const from = Math.max(start, countedUntil);
    countedUntil = Math.max(countedUntil, Math.min(end, until));
    time += Math.max(0, countedUntil - from);
  }
  return time;
}

/** Those to a web service, which may have been tried with another protocol. */
export const requestsTo = (service: string, requests: readonly TimedRequest[]): TimedRequest[] =>
  requests.filter(({ url }) => new URL(url).host === new URL(service).host);
