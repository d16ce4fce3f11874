/** Takes the built browser client, as a web service serves it, through an operator's first day. */
import type { BrowserContextOptions, ConsoleMessage, Page } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import { pages } from '../../../www/scripts/api-v2/head/pages';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { EnginePage } from '../engines/EnginePage';
import { build } from './build';
import { checkAccessibility } from './checkAccessibility';
import { button, type Login, OPERATOR } from './user';

const WINDOWS = [
  { width: 1440, height: 900 },
  { width: 1920, height: 1080 },
  { width: 1024, height: 768 },
];
const PATIENCE = { timeout: 30_000 };

/** A web service behind a directory of its host, as behind a proxy. */
async function serveClient() {
  const demo = await DemoService.start({ directory: 'video/', recorders: ['depot', 'northGate'] });
  onTestFinished(() => demo.stop());
  return { demo, address: demo.url + pages.advanced };
}

/** The browser itself reports a refused password as an error of the page. */
const isError = (message: ConsoleMessage) =>
  message.type() === 'error' && !message.location().url.endsWith(urls.login);

/** Opens an address in a browser that has never seen it. Whatever its console or page reports as an error fails the test. */
async function openAfresh(address: string, options: BrowserContextOptions): Promise<Page> {
  const context = await build.browser.newContext({ ...options, locale: 'en-US' });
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

const system = (page: Page, name: string) => page.getByRole('row').filter({ hasText: name });
const panel = (page: Page, number: number) =>
  page.getByRole('group', { name: `Panel ${number}`, exact: true });
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true });
const loginDialog = (page: Page) => dialog(page, 'Log in to North Gate');

async function connect(page: Page, name: string): Promise<void> {
  await system(page, name).getByRole('button').click();
  await page.getByRole('menuitem', { name: 'Connect', exact: true }).click();
}

const seeConnected = (page: Page, name: string) =>
  system(page, name).getByText('Connected', { exact: true }).waitFor();

async function logIn(page: Page, { username, password }: Login): Promise<void> {
  await loginDialog(page).getByLabel('Username').fill(username);
  await loginDialog(page).getByLabel('Password').fill(password);
  await loginDialog(page).getByRole('button', { name: 'OK' }).click();
}

/** Waits for the cameras that the journey has put into panels of a layout of four. */
async function seeCameras(page: Page): Promise<void> {
  await panel(page, 1).getByText('Front door', { exact: true }).waitFor();
  await panel(page, 2).getByText('Loading Dock', { exact: true }).waitFor();
  await panel(page, 4).waitFor();
}

async function connectSystems(page: Page): Promise<void> {
  await system(page, 'North Gate').waitFor();
  await checkAccessibility(page);
  await connect(page, 'Harbour Depot');
  await seeConnected(page, 'Harbour Depot');

  await connect(page, 'North Gate');
  await loginDialog(page).waitFor();
  await checkAccessibility(page);
  await logIn(page, { ...OPERATOR, password: 'wrong' });
  await loginDialog(page).getByRole('alert').waitFor();
  await checkAccessibility(page);
  await logIn(page, OPERATOR);
  await seeConnected(page, 'North Gate');
}

async function fillPanels(page: Page): Promise<void> {
  await button(page, 'Live').click();
  await button(page, '4 panels').click();
  await button(page, 'Front door').dragTo(panel(page, 1));
  await button(page, 'Loading Dock').dragTo(panel(page, 2));
  await seeCameras(page);
  await checkAccessibility(page);
}

/** What is left of an address that was copied in two halves leads to a page like any other. */
async function openHalfOf(page: Page, address: string): Promise<void> {
  const { hash } = new URL(address);
  await page.evaluate(`location.hash = ${JSON.stringify(hash.slice(0, hash.length / 2))}`);
  await panel(page, 1).getByText('drag camera here').waitFor();
  await button(page, 'Configuration').click();
  await system(page, 'North Gate').waitFor();
}

async function readNotices(page: Page): Promise<void> {
  await page.locator('#Logo').click();
  await dialog(page, 'About').waitFor();
  await checkAccessibility(page);
  await button(page, 'Open-source notices').click();
  await dialog(page, 'Open-source notices').getByText('lit-html').first().waitFor();
  await checkAccessibility(page);
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await dialog(page, 'About').waitFor({ state: 'detached' });
}

test.each(WINDOWS)(
  'an operator connects systems, fills a screen, finds it again and leaves nothing behind, in $width × $height',
  async (viewport) => {
    const { demo, address } = await serveClient();
    const page = await openAfresh(address, { viewport });
    await connectSystems(page);
    await fillPanels(page);
    await page.reload();
    await seeCameras(page);

    const copied = page.url();
    const elsewhere = await openAfresh(copied, { viewport }); // the web service has kept the password
    await seeCameras(elsewhere);
    await elsewhere.waitForURL(copied);
    await openHalfOf(elsewhere, copied);
    await readNotices(elsewhere);

    expect(demo.openLogins().recorder).toBeGreaterThan(0);
    for (const left of [page, elsewhere]) await left.goto('about:blank');
    await expect.poll(() => demo.openLogins(), PATIENCE).toMatchObject({ recorder: 0, service: 0 });
  },
);

test('a tablet with WebKit connects a system, and comes back to its layout', async () => {
  const { address } = await serveClient();
  await EnginePage.use('webkit', { width: 1024, height: 768 }, async (page) => {
    await page.goto(address);
    await page.click({ selector: 'tr:first-of-type button', name: 'Disconnected by user.' });
    await page.click({ name: 'Connect' });
    await page.waitFor({ name: 'Connected' });
    await page.click({ selector: '#live' });
    await page.click({ selector: '#layout4' });
    await page.waitFor({ name: 'Panel 4' });

    await page.reload();
    await page.waitFor({ name: 'Panel 4' });
    await page.waitFor({ name: 'Loading Dock' });
    await checkAccessibility(page);
    expect(await page.listErrors()).toEqual([]);
  });
});
