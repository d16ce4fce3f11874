import { gzipSync } from 'node:zlib';
import { sum } from 'es-toolkit';
import type { Page } from 'playwright';
import { button, enterAddress, logIn, OPERATOR, title } from './user';

/** The first screen's limit: kilobytes of compressed JavaScript, up to the first live picture. */
export const FIRST_SCREEN_LIMIT = 280;

/** Waits in a page for its first live picture, and comes to the time at which it was seen, on the page's own clock. */
export const FIRST_PICTURE = `new Promise((resolve) => {
  const look = () => {
    const [picture] = document.querySelectorAll('canvas[data-shown], video[data-shown]');
    const isSeen = picture && (picture.readyState ?? HTMLMediaElement.HAVE_ENOUGH_DATA) >= HTMLMediaElement.HAVE_CURRENT_DATA;
    if (isSeen) resolve(performance.now());
    else requestAnimationFrame(look);
  };
  look();
})`;

async function reachRest(page: Page, name: string): Promise<number> {
  await title(page, name).waitFor();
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
  const welcome = await weigh(page, await reachRest(page, 'Get Started'));

  await enterAddress(page, service);
  await logIn(page, OPERATOR);
  await title(page, 'Servers').waitFor();
  await page.reload({ waitUntil: 'commit' });
  return { welcome, live: await weigh(page, await page.evaluate<number>(FIRST_PICTURE)) };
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
