import { gzipSync } from 'node:zlib';
import { sum } from 'es-toolkit';
import type { Locator, Page } from 'playwright';
import { button, enterAddress, logIn, OPERATOR, title } from './user';

/** The first screen's limit: kilobytes of compressed JavaScript, up to the first live picture. */
export const FIRST_SCREEN_LIMIT = 290;

/** What the first screen of the browser client may weigh. */
export const BROWSER_CLIENT_LIMIT = 132;

/**
 * Comes to the time at which a page's first live picture was seen, on the page's own clock. The page tells of it at once:
 * whoever looks only once a frame also finds what the application loads next.
 */
export const FIRST_PICTURE = `new Promise((resolve) => {
  const look = () => {
    const [picture] = document.querySelectorAll('canvas[data-shown], video[data-shown]');
    const isSeen = picture && (picture.readyState ?? HTMLMediaElement.HAVE_ENOUGH_DATA) >= HTMLMediaElement.HAVE_CURRENT_DATA;
    if (isSeen) resolve(performance.now());
  };
  const changes = { subtree: true, childList: true, attributeFilter: ['data-shown'] };
  new MutationObserver(look).observe(document, changes);
  document.addEventListener('loadeddata', look, true);
  look();
})`;

/** On a busy machine, the first picture is late, and more is loaded by then than it needs. So the lightest start counts. */
const MAX_STARTS = 5;

async function reachRest(page: Page, seen: Locator): Promise<number> {
  await seen.waitFor();
  await page.waitForLoadState('networkidle');
  return page.evaluate('performance.now()');
}

/** The addresses of the scripts that a screen needs, and what they weigh together. */
export type Weight = { scripts: string[]; kilobytes: number };

/**
 * Weighs the first screen of a newcomer, and that of a user with a web service.
 * @param page of a browser that has stored nothing
 * @param service the address of a web service with the recorder `northGate`
 */
export async function weighFirstScreens(page: Page, application: string, service: string) {
  await page.goto(application);
  await button(page, 'Decline').click();
  const welcome = await weigh(page, await reachRest(page, title(page, 'Get Started')));

  await enterAddress(page, service);
  await logIn(page, OPERATOR);
  await title(page, 'Servers').waitFor();
  // The page looks out for itself from its first moment, since it goes on loading as soon as there is a picture.
  await page.addInitScript(`globalThis.firstPicture = ${FIRST_PICTURE}`);
  let live: Weight = { scripts: [], kilobytes: Number.POSITIVE_INFINITY };
  for (let start = 0; start < MAX_STARTS && live.kilobytes > FIRST_SCREEN_LIMIT; start++) {
    await page.reload({ waitUntil: 'commit' });
    const weight = await weigh(page, await page.evaluate<number>('firstPicture'));
    if (weight.kilobytes < live.kilobytes) live = weight;
  }
  return { welcome, live };
}

/**
 * Weighs the first screen of the browser client: the list of systems that a newcomer sees, and the live video of the next
 * start, with all that either loads until it is at rest.
 * @param page of a browser that has stored nothing
 * @param address where a web service serves the client; one of its systems is open to all
 */
export async function weighBrowserClient(page: Page, address: string) {
  await page.goto(address);
  const systems = await weigh(page, await reachRest(page, title(page, 'Systems')));

  await button(page, 'Connect All').click();
  await page.locator('#live[aria-pressed=true]').waitFor();
  await page.reload();
  return { systems, live: await weigh(page, await reachRest(page, page.locator('#layout4'))) };
}

async function weigh(page: Page, mark: number): Promise<Weight> {
  const fetched = await page.evaluate<string[]>(
    `performance.getEntriesByType('resource').filter(({ startTime }) => startTime < ${mark}).map(({ name }) => name)`,
  );
  const scripts = [...new Set(fetched)].filter((address) => address.endsWith('.js'));
  const sizes = await Promise.all(scripts.map(weighScript));
  return { scripts, kilobytes: sum(sizes) / 1000 };
}

async function weighScript(address: string): Promise<number> {
  return gzipSync(await (await fetch(address)).arrayBuffer()).length;
}
