/** Pulls at both clients as at any page of a phone's browser, which loads them anew unless they forbid it. */
import { resolve } from 'node:path';
import { range } from 'es-toolkit';
import type { Page } from 'playwright';
import { afterAll, expect, onTestFinished, test } from 'vitest';
import { addDemo } from './addDemo';
import { PATIENCE, serveClient } from './browserClient';
import { withFinger } from './finger';
import { serveBuild } from './serveBuild';
import { button, openPage } from './user';

const build = await serveBuild(resolve('dist'), ['--pull-to-refresh=1']);
afterAll(build.close);

async function open(address: string): Promise<Page> {
  const page = await build.browser.newPage({ hasTouch: true, ignoreHTTPSErrors: true });
  onTestFinished(() => page.close());
  await page.goto(address);
  return page;
}

/** Each move is answered before the next one: a browser that hears of all at once doesn't ask whether the page forbids it. */
const pull = (page: Page): Promise<void> =>
  withFinger(page, async (touch) => {
    const way = range(200, 700, 20).map((y) => ({ x: 200, y }));
    await touch('touchStart', { x: 200, y: 200 });
    for (const place of way) await touch('touchMove', place);
    await touch('touchEnd');
  });

/** Whether a page is still the same by the time at which another one has been loaded anew. */
async function outlastsPull(page: Page): Promise<boolean> {
  const other = await open('data:text/html,Any page');
  await page.evaluate('window.isPulled = true');
  await pull(page);
  await Promise.all([other.waitForEvent('load', PATIENCE), pull(other)]);
  return page.evaluate('window.isPulled === true');
}

test('whoever pulls at the live video of a phone goes on seeing it', async () => {
  const { page } = await addDemo(build, { hangingRecorders: 0 });
  await openPage(page, 'Live');
  expect(await outlastsPull(page)).toBe(true);
});

test('whoever pulls at the browser client goes on with what they were doing', async () => {
  const { address } = await serveClient({ hangingRecorders: 0 });
  const page = await open(address);
  await button(page, 'Connect All').waitFor();
  expect(await outlastsPull(page)).toBe(true);
});
