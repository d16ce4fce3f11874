/*
 * Counts what the application still does in a browser when no events and no pushed views come. One
 * run has neither a profile nor a display and allows no requests for them and no quick timers; the
 * other has both, and expects the checks at their due rate and no drawing by React. Both share a
 * helper that prepares two web services and the browser, waits until the start has settled and
 * hands page and services to a callback. Each callback forgets the earlier requests before it
 * waits, so that the start isn't counted.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { sum } from 'es-toolkit';
import type { Page } from 'playwright';
import { DemoService } from '../../demo/DemoService';
import type { LoggedRequest } from '../../demo/steering';
import { waitFor } from '../../test/node/engines/waitFor';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Figure } from '../Figure';
import { Installation, readProbe } from '../start/Installation';
import { storeSite } from '../storeSite';
import { createProfile, PROFILE } from './createProfile';
import { DISPLAY, EMPTY_VIEW, storeReceiving, TEST_ROOM } from './visitEvents';

/** Long enough for a profile list to come again. */
const SECONDS = 35;

/** Milliseconds after which a start has left nothing to be done. */
const SETTLING_TIME = 8000;

/** Times that a timer may go off meanwhile: more often is a poll of the quicker kinds. */
const FEW = 3;

/** What receiving events and pushed views costs while none come. */
export async function measureRest(application: string): Promise<Figure[]> {
  // Nothing is timed, so they needn't take turns.
  const [silence, checks] = await Promise.all([measureSilence(application), measureChecks(application)]);
  return [silence, ...checks];
}

async function measureSilence(application: string): Promise<Figure> {
  return withTwoSites(application, { isReceiving: false }, async (page, sites) => {
    // The live page asks for the status of cameras.
    await page.getByRole('button', { name: 'Menu', exact: true }).click();
    await page.getByRole('button', { name: 'About', exact: true }).click();
    await sleep(SETTLING_TIME);
    // Read from the page's own clock, because the times in `wakeUps` are compared with it; the
    // clock of this process has another origin.
    const before = await page.evaluate<number>('performance.now()');
    for (const site of sites) site.forgetRequests();
    await sleep(1000 * SECONDS);
    const requests = sites.flatMap((site) => site.requests().filter(isOfEvents));
    const timers = await page.evaluate<Record<string, number[]>>('wakeUps');
    // Whatever went off before the wait is left out. Something that wakes every 10 seconds does so
    // three or four times in 35 seconds, so it is near the limit, while one that wakes every 5
    // seconds comes to about seven and counts as a poll.
    const polls = Object.values(timers).filter((times) => times.filter((time) => time > before).length > FEW);
    return {
      name: `requests for events and pushed views, and quick timers, in ${SECONDS} seconds without a profile and a display`,
      value: requests.length + polls.length,
      limit: 0,
      unit: '',
      beside: `${requests.length} and ${polls.length}`,
    };
  });
}

async function measureChecks(application: string): Promise<Figure[]> {
  return withTwoSites(application, { isReceiving: true }, async (page, sites) => {
    for (const site of sites) site.forgetRequests();
    await page.evaluate('noteDrawn()');
    await sleep(1000 * SECONDS);
    const { components } = await page.evaluate<{ components: number }>('takeDrawn()');
    // Events are due once a second and pushed views every five seconds, which makes 35 and 7 for
    // each web service. A count may be off by one: 36 of 35 adds nothing, 38 of 35 adds 2, and so
    // does 32.
    const counts = sites.flatMap((site) => [
      { count: site.requests(`${urls.eventMonitoring}/${PROFILE}`).length, due: SECONDS },
      { count: site.requests(`${urls.videopush}/${DISPLAY}`).length, due: SECONDS / 5 },
    ]);
    const lists = sites.map((site) => site.requests(urls.eventMonitoring).length);
    return [
      {
        name: `checks for events and for pushed views of two web services beyond or below those due in ${SECONDS} seconds`,
        // One may fall on either edge of the time.
        value: sum(counts.map(({ count, due }) => Math.max(0, Math.abs(count - due) - 1))),
        limit: 0,
        unit: '',
        beside: counts.map(({ count, due }) => `${count} of ${due}`).join(', '),
      },
      {
        name: 'components that React draws meanwhile',
        value: components,
        limit: 0,
        unit: '',
        beside: `lists of profiles: ${lists.join(' and ')}`,
      },
    ];
  });
}

const isOfEvents = ({ path }: LoggedRequest) =>
  [urls.eventMonitoring, urls.videopush].some((start) => path.startsWith(start));

/** Starts the application with two web services, which have a profile of the same name. */
function withTwoSites<Result>(
  application: string,
  { isReceiving }: { isReceiving: boolean },
  measure: (page: Page, sites: readonly DemoService[]) => Promise<Result>,
): Promise<Result> {
  return Installation.use({ recorders: ['testRoom'] }, async (installation) => {
    // The installation brings only one web service. This one is started here, so it has to be
    // stopped here too.
    const other = await DemoService.start({ recorders: ['testRoom'] });
    const sites = [installation.demo, other];
    try {
      for (const site of sites) await createProfile(site, TEST_ROOM, [{ value: 1 }]);
      const browser = await installation.launch();
      // Init scripts run before the page's own, so the probes are in place when the application
      // sets its first timer or draws for the first time.
      for (const probe of ['start/wakeUps', 'lists/drawn'])
        await browser.addInitScript(await readProbe(probe));
      await browser.addInitScript(
        storeSite(
          sites.map(({ url }) => url),
          EMPTY_VIEW,
        ),
      );
      if (isReceiving) await browser.addInitScript(storeReceiving({ events: true, display: true }));
      const page = await browser.newPage();
      await page.goto(application);
      // A web service counts as up once it has been asked for its archive targets. Waiting for
      // both keeps a slow start out of the figures.
      const isUp = (site: DemoService) => site.requests(urls.archiveTargets).length > 0;
      await waitFor('both web services', () => sites.every(isUp));
      await sleep(SETTLING_TIME);
      // The `await` matters: without it, `finally` would stop the second web service while
      // `measure` is still at work.
      return await measure(page, sites);
    } finally {
      await other.stop();
    }
  });
}
