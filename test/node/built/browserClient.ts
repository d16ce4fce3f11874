import type { BrowserContextOptions, ConsoleMessage, Locator, Page } from 'playwright';
import { expect, onTestFinished } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import type { DemoOptions } from '../../../demo/steering';
import { pages } from '../../../www/scripts/api-v2/head/pages';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { bundleScript } from '../bundleScript';
import { seeMotion } from '../seeMotion';
import { build } from './build';
import { HARD_WORLD } from './hardWorld';
import { button, type Login } from './user';

// What an operator sees and does in the browser client, by the names that a screen reader says.

/** For machines that do much else meanwhile: the first picture of a camera is long in the making there. */
export const PATIENCE = { timeout: 90_000 };

/** A web service behind a directory of its host, as behind a proxy. */
export async function serveClient(options: DemoOptions) {
  const demo = await DemoService.start({ directory: 'video/', ...HARD_WORLD, ...options });
  onTestFinished(() => demo.stop());
  return { demo, address: demo.url + pages.advanced };
}

/** The browser itself reports a refused password as an error of the page, a log-in that has ended, and half of an answer. */
const isError = (message: ConsoleMessage) =>
  message.type() === 'error' &&
  !message.location().url.endsWith(urls.login) &&
  !/a status of 401|ERR_CONTENT_LENGTH_MISMATCH/.test(message.text());

const translator = bundleScript('test/inside/habits/translator.ts');

/**
 * Opens an address in a browser that has never seen it, and that translates what it may. Whatever its console or page reports as an
 * error fails the test.
 */
export async function openAfresh(address: string, options: BrowserContextOptions): Promise<Page> {
  const context = await build.browser.newContext({ ...options, locale: 'en-US', ignoreHTTPSErrors: true });
  await context.addInitScript(`${await translator}; inside.translatePage();`);
  const page = await context.newPage();
  const errors: string[] = [];
  page.on('pageerror', ({ stack, message }) => errors.push(stack ?? message));
  page.on('console', (message) => isError(message) && errors.push(message.text()));
  onTestFinished(async () => {
    await context.close();
    expect(errors).toEqual([]);
  });
  await page.goto(address);
  return page;
}

export const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true });

/** In the dialog that asks for the log-in to a system. */
export async function logIn(question: Locator, { username, password }: Login): Promise<void> {
  await question.getByLabel('Username').fill(username);
  await question.getByLabel('Password').fill(password);
  await question.getByRole('button', { name: 'OK' }).click();
}

/** In the list of systems. */
export const system = (page: Page, name: string) => page.getByRole('row').filter({ hasText: name });

/** In the left column. */
export const row = (page: Page, name: string) => page.getByRole('treeitem', { name, exact: true });

/** By its number and what it shows, whatever the camera reports. */
export const panel = (page: Page, number: number, shown = '') =>
  page.getByRole('group', { name: new RegExp(`^Panel ${number}${shown && `, ${shown}`}(,|$)`) });

/** In the configuration, which the first connected system would else end. */
export async function connect(page: Page, name: string): Promise<void> {
  await page.locator('#configuration').click();
  await system(page, name).getByRole('button').click();
  await page.getByRole('menuitem', { name: 'Connect', exact: true }).click();
}

/** Also those that hang. */
export async function connectAll(page: Page): Promise<void> {
  await page.locator('#configuration').click();
  await button(page, 'Connect All').click();
}

/** Waits for what the client says of those that hang, which would else come in the middle of something. */
export async function hearOfAbsence(page: Page): Promise<void> {
  await page.getByText('You cannot access Warehouse, Warehouse 2 right now.').waitFor(PATIENCE);
  await button(page, 'OK').click();
}

export const seeConnected = (page: Page, name: string) =>
  system(page, name).getByText('Connected', { exact: true }).waitFor();

export async function seeMoving(...panels: Locator[]): Promise<void> {
  const take = (canvas: { toDataURL(): string }) => canvas.toDataURL();
  for (const shown of panels) await seeMotion(() => shown.locator('canvas').evaluate(take));
}

/** Waits until a panel shows a picture, however still that stands. Words have few colours. */
export async function seePicture(shown: Locator): Promise<void> {
  const look = () => shown.locator('canvas').evaluate(countColours);
  await expect.poll(look, PATIENCE).toBeGreaterThan(1000);
}

type Canvas = {
  width: number;
  height: number;
  getContext(kind: '2d'): {
    getImageData(x: number, y: number, width: number, height: number): { data: Uint8ClampedArray };
  };
};

function countColours(canvas: Canvas): number {
  const { data } = canvas.getContext('2d').getImageData(0, 0, canvas.width, canvas.height);
  return new Set(new Uint32Array(data.buffer)).size;
}
