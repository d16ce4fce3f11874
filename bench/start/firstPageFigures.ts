import { urls } from '../../www/scripts/api-v2/head/urls';
import { Chromium } from '../Chromium';
import type { Figure } from '../Figure';
import { Installation, readProbe } from './Installation';
import type { Application } from './serveApplication';
import {
  describeTiming,
  LATENCY,
  requestsTo,
  type Start,
  type TimedRequest,
  timeStarts,
  timeUnderWay,
} from './timeStarts';

const RUNS = 15;

type FirstPage = { drawnAt: number; requests: TimedRequest[] };

/** What the application itself adds to the time from the navigation to the first page, with one stored web service. */
export function measureFirstPage({ url }: Application): Promise<Figure[]> {
  return Installation.use({}, async (installation) => {
    await installation.addWebService(url);
    const { demo, profile } = installation;
    demo.delay('*', LATENCY);
    const browser = await Chromium.start({ profile }); // watched by Playwright, a start takes a sixth longer
    const scripts = [await readProbe('start/firstPage')];
    const experiment = { browser, application: url, scripts, runs: RUNS, expression: 'firstPage' };
    try {
      const { warm, cold } = await timeStarts(experiment, (seen: FirstPage) => readStart(seen, demo.url));
      return Object.entries({ warm, 'new tab, empty cache': cold }).map(([name, timing]) => ({
        name: `time to the first page beyond that of its requests: ${name}`,
        value: timing.own,
        limit: 300,
        unit: 'ms',
        beside: describeTiming(timing),
      }));
    } finally {
      await browser.close();
    }
  });
}

/**
 * Nobody waits for what follows the answer to the log-in. A request's time includes its preflight. The files of the
 * application itself count as well, which a new tab has to fetch: nothing is asked before they are there.
 */
function readStart({ drawnAt, requests }: FirstPage, service: string): Start {
  const asked = requestsTo(service, requests);
  const login = asked.find(({ url }) => url === service + urls.login);
  if (!login) throw new Error('The first page came without a log-in.');
  const askedAt = Math.min(...asked.map(({ start }) => start));
  const files = requests.filter(({ end }) => end <= askedAt);
  return { drawnAt, waited: timeUnderWay([...files, ...asked], login.end) };
}
