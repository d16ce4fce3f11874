import { countBy, sum } from 'es-toolkit';
import type { Page, Request } from 'playwright';
import type { DemoOptions } from '../../demo/steering';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { type Figure, mostWithinASecond } from '../Figure';
import { Installation, readProbe, waitForPage } from './Installation';
import type { Application } from './serveApplication';

const MINUTES = 10;
/** What a start leaves to be done is done by then, also for lists that are doubted. No poll falls on the edge of the count. */
const SETTLING_SECONDS = 60;

/**
 * Each is due once a minute. The status is not asked for while the page shows no camera, and the log-in to the web
 * service itself is not repeated while its token holds.
 */
const MINUTELY = [`GET ${urls.login} verify`, `GET ${urls.login} notify`, `GET ${urls.resourceKey}`];

/** How often each is due. The list of recorders is on the screen, and so asked for again every 70 seconds. */
const POLLS = new Map([
  ...MINUTELY.map((kind) => [kind, MINUTES] as const),
  [`GET ${urls.getServerList}`, Math.ceil((MINUTES * 60) / 70)],
]);

const SITES: Record<string, DemoOptions> = {
  [`${MINUTES} idle minutes`]: {},
  'the same behind the Tessaly log-in': { serviceLogin: 'qdm', recorders: ['oldMill'] },
};

const SETTINGS = JSON.stringify({ video: { inactivityTimeout: { enabled: true, time: 1 } } });

/** What the application does while nobody touches it. The time is simulated. */
export async function measureIdling({ url }: Application): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const [name, site] of Object.entries(SITES)) figures.push(...(await measureSite(url, name, site)));
  return figures;
}

function measureSite(url: string, name: string, site: DemoOptions): Promise<Figure[]> {
  return Installation.use(site, async (installation) => {
    await installation.addWebService(url);
    const browser = await installation.launch();
    await browser.clock.install();
    await browser.addInitScript(await readProbe('start/wakeUps')); // after the clock, which replaces the timers
    await browser.addInitScript(`localStorage.settings = '${SETTINGS}'`);
    const page = await browser.newPage();
    await page.goto(url);
    await waitForPage(page, 'Live'); // which plays video, and is never idle
    await page.getByRole('button', { name: 'Menu', exact: true }).click();
    await page.getByText('Manage Servers', { exact: true }).click();
    await waitForPage(page, 'Servers');

    await page.clock.pauseAt(Date.now() + 1000);
    await idle(page, SETTLING_SECONDS);
    const since = await page.evaluate<number>('performance.now()');
    const requests = countBy(await idle(page, MINUTES * 60), kindOf);
    const timers = Object.values(await page.evaluate<Record<string, number[]>>('wakeUps'));
    const wakeUps = timers.map((times) => times.filter((time) => time > since));

    const difference = (kind: string) => Math.abs((requests[kind] ?? 0) - (POLLS.get(kind) ?? 0));
    const kinds = new Set([...POLLS.keys(), ...Object.keys(requests)]);
    const wrong = [...kinds].filter((kind) => difference(kind) > 0);
    return [
      {
        name: `requests more or fewer than the polls that are due: ${name}`,
        value: sum(wrong.map(difference)),
        limit: 0,
        unit: '',
        beside:
          wrong.map((kind) => `${requests[kind] ?? 0} × ${kind}`).join(', ') ||
          `as many as are due of each of ${POLLS.size} polls`,
      },
      {
        name: `most wake-ups of one timer within a second: ${name}`,
        value: Math.max(...wakeUps.map(mostWithinASecond)),
        limit: 1,
        unit: '',
        beside: `${wakeUps.flat().length} of all timers together`,
      },
    ];
  });
}

/** Lets time pass, and gives the requests that were made. It stands still for an answer, which else would time out. */
async function idle(page: Page, seconds: number): Promise<Request[]> {
  const requests: Request[] = [];
  const answers: Promise<unknown>[] = [];
  const note = (request: Request) => {
    requests.push(request);
    answers.push(request.response());
  };
  page.on('request', note);
  for (let second = 0; second < seconds; second++) {
    await page.clock.runFor(1000);
    await Promise.all(answers);
  }
  page.off('request', note);
  return requests;
}

function kindOf(request: Request): string {
  const { pathname, searchParams } = new URL(request.url());
  return `${request.method()} ${pathname.slice(1)} ${searchParams.get('action') ?? ''}`.trim();
}
