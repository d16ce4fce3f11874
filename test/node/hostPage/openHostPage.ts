import type { Frame, Page } from 'playwright';
import { expect, onTestFinished } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import { startHostPage } from '../../../demo/hostPage/startHostPage';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { openPage } from '../openPages';

export const DEPOT = 2;
export const FRONT_DOOR = 257;
export const YARD = 2049;

/** The host page, with its viewer at the first camera of the depot. Sessions have the ids of newer recorders. */
export async function openHostPage(query = '') {
  const demo = await DemoService.start({ longSessionIds: true });
  onTestFinished(() => demo.stop());
  const hostPage = await startHostPage(demo.url);
  onTestFinished(() => hostPage.stop());
  const page = await openPage(demo);
  await page.clock.install();
  await page.goto(hostPage.url + query);
  return { demo, page, viewer: await findViewer(page) };
}

/** Once the web service's functions have taken over. */
export async function findViewer(page: Page): Promise<Frame> {
  await page.locator('iframe').waitFor();
  const frame = page.frames().at(-1);
  if (!frame) throw new Error('There is no viewer.');
  await frame.waitForFunction('window.hostcustomizations && window.camera !== -1');
  return frame;
}

/** Waits for what comes after pauses of the page: with each look at it, a second of its time passes. */
export const pollFast = <Value>(page: Page, read: () => Value) =>
  expect.poll(async () => {
    await page.clock.runFor(1000);
    return read();
  });

export const frames = (demo: DemoService) => demo.requests(urls.legacyGetFrame);
export const searchesShown = (demo: DemoService) =>
  new Set(frames(demo).flatMap(({ query }) => query.filter(([name]) => name === 'search_id').map(String)));

/** As the field of the host page takes it. The browser of a test is in the zone of its machine. */
const toFieldText = (time: number) =>
  new Date(time - new Date(time).getTimezoneOffset() * 60_000).toISOString().slice(0, 19);

export async function play(page: Page, time: number): Promise<void> {
  await page.getByLabel('Time').fill(toFieldText(time));
  await page.getByRole('button', { name: 'Play recording' }).click();
}

export async function logIn(page: Page): Promise<void> {
  await page.getByLabel('Username').fill('admin');
  await page.getByLabel('Password').fill('harbour');
  await page.getByRole('button', { name: 'Log in' }).dblclick();
  await page.getByLabel('Password').waitFor({ state: 'hidden' });
}

/** Leaves a camera with a recording that begins a minute before the time that is given back, and holds ten more. */
export function record(demo: DemoService, camera = FRONT_DOOR): number {
  const time = Math.floor(Date.now() / 1000) * 1000 - 3_600_000;
  demo.setRecordings(DEPOT, { camera }, [{ start: time - 60_000, end: time + 600_000, flags: 1 }]);
  return time;
}
