/*
 * Measures what administration pages cost while nobody does anything, in two ways. First it
 * compares the requests that arrive on a quiet page before and after all the other pages have been
 * opened once, which tells whether hidden pages go on asking. Then it leaves the list of accounts
 * open for a minute and counts the elements that are touched although nothing has changed. The
 * order matters: the first count needs a client in which these pages haven't been opened yet.
 */
import { countBy, sum } from 'es-toolkit';
import type { Page } from 'playwright';
import type { DemoService } from '../../../demo/DemoService';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import type { Figure } from '../../Figure';
import { readProbe } from '../../start/Installation';
import { ClientSite, publish } from '../ClientSite';
import { type Named, openPage } from './openPage';

const RECORDER = 2;
const ACCOUNTS = 2000;

/** Milliseconds. Every list comes anew each three seconds. */
const MINUTE = 60_000;
const SETTLING_TIME = 5000;
const SOME_LISTS = 15_000;

const camera = `${cameraIds.frontDoor}`;

const pagesOfRecorder: readonly Named[] = [
  { page: 'pageUsers' },
  { page: 'pageSystemAddIpCameras' },
  { page: 'pageSystemInformation' },
  { page: 'pageSystem' },
  { page: 'pageSystemCameraSettings', camera },
  { page: 'pageSystemDeviceSettings', camera },
];
/**
 * These are opened without a recorder.
 */
const otherPages: readonly Named[] = [{ page: 'pageSystems' }, { page: 'pageEditSystems' }];

/** It asks for nothing itself. */
const QUIET: Named = { page: 'pageClient' };

/** What administration pages do while nothing happens. */
export const measureAdministrationAtRest = (folder: string): Promise<Figure[]> =>
  ClientSite.use(folder, { recorders: ['depot'] }, async (site) => {
    site.demo.addAccounts(RECORDER, ACCOUNTS);
    const page = await site.context.newPage();
    // Has to be added before the client is loaded, since init scripts run only in documents that
    // load later.
    await page.addInitScript(await readProbe('advanced/watchChanged'));
    await site.connectAll(page);
    await publish(page, 'modeChange', 'configuration');
    return [await countHiddenRequests(page, site.demo), await countTouched(page, site.demo)];
  });

async function countHiddenRequests(page: Page, demo: DemoService): Promise<Figure> {
  // Lets requests of the page before die down, forgets them, and then counts by path what arrives
  // in 15 seconds.
  const listen = async () => {
    await openPage(page, QUIET);
    await page.waitForTimeout(SETTLING_TIME);
    demo.forgetRequests();
    await page.waitForTimeout(SOME_LISTS);
    return countBy(demo.requests(), ({ path }) => path);
  };
  const before = await listen();
  // Each page is visible for a second, and the next one hides it.
  for (const named of [...pagesOfRecorder, ...otherPages]) {
    await openPage(page, named, pagesOfRecorder.includes(named) ? RECORDER : undefined);
    await page.waitForTimeout(SETTLING_TIME / 5);
  }
  const after = await listen();
  // The beat of what the client asks for anyway may bring one more.
  const more = Object.entries(after).map(([path, count]) => count - (before[path] ? before[path] + 1 : 0));
  // With 5 requests for a path before, 6 after count as none and 8 as 2. A path that wasn't asked
  // for before counts in full. Paths with fewer requests count as 0, so that they don't make up
  // for others.
  return {
    name: `requests in ${SOME_LISTS / 1000} s for administration pages that are hidden`,
    value: sum(more.map((count) => Math.max(0, count))),
    limit: 0,
    unit: '',
    beside: Object.entries(after)
      .map(([path, count]) => `${path} ${count}`)
      .join(', '),
  };
}

async function countTouched(page: Page, demo: DemoService): Promise<Figure> {
  const users = await openPage(page, { page: 'pageUsers' }, RECORDER);
  // Counting from 0, this is the row after the first 2000, so it waits until at least 2001 rows
  // are there: as many as were added, and one more.
  await users.locator('tbody tr').nth(ACCOUNTS).waitFor({ state: 'attached' });
  await page.waitForTimeout(SETTLING_TIME);
  demo.forgetRequests();
  // Starts only after the list has settled, so that building it isn't counted. The result is kept
  // as a global, for a later call to read.
  await page.evaluate(`globalThis.listChanged = watchChanged('.pageUsers, .pageUsers *')`);
  await page.waitForTimeout(MINUTE);
  return {
    name: `elements that a minute of unchanged lists touches, with ${ACCOUNTS} accounts`,
    value: await page.evaluate<number>('listChanged().length'),
    limit: 0,
    unit: '',
    beside: `${demo.requests(urls.users).length} lists`,
  };
}
