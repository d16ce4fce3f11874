/** Serves the built application and a demo web service, and opens them as a newcomer would. Any console error fails. */
import assert from 'node:assert/strict';
import { resolve } from 'node:path';
import type { BrowserContextOptions, Page } from 'playwright';
import { DemoService } from '../../demo/DemoService';
import { answerInternet } from './built/answerInternet';
import { serveBuild } from './built/serveBuild';
import { button, enterAddress, logIn, OPERATOR, title } from './built/user';

const SIZES = {
  phone: { width: 390, height: 844 },
  tablet: { width: 1024, height: 768 },
  desktop: { width: 1440, height: 900 },
};

// The client tries HTTPS first, and a browser counts every try that fails as an error.
const demo = await DemoService.start({ protocol: 'https', recorders: ['northGate'] });
const { address, browser, close } = await serveBuild(resolve('dist'));
const problems: string[] = [];

async function visit(name: string, options: BrowserContextOptions, use: (page: Page) => Promise<void>) {
  const context = await browser.newContext({ ...options, ignoreHTTPSErrors: true });
  await answerInternet(context);
  const page = await context.newPage();
  page.on('console', (message) => {
    if (message.type() === 'error') problems.push(`${name}: ${message.text()}`);
  });
  page.on('pageerror', (error) => problems.push(`${name}: ${error.stack ?? error.message}`));
  await page.goto(address);
  await use(page).catch((error) => problems.push(`${name}: ${error.stack}`));
  if (process.env.SCREENSHOTS) await page.screenshot({ path: `${process.env.SCREENSHOTS}/${name}.png` });
  await context.close();
}

async function getStarted(page: Page) {
  await title(page, 'Get Started').waitFor();
  await button(page, 'Decline').click();
  await enterAddress(page, new URL(demo.url).host);
  await page.getByText('North Gate found.').waitFor();
  await logIn(page, OPERATOR);
  await findRecorderInDrawer(page);

  await page.reload();
  await findRecorderInDrawer(page);
  await page.getByRole('navigation').getByText('Cameras').click();
  await title(page, 'Cameras').waitFor();
}

async function findRecorderInDrawer(page: Page) {
  await title(page, 'Live').waitFor();
  await button(page, 'Menu').click(); // a question would lie above it
  await page.getByRole('dialog', { name: 'Main menu' }).getByText('1 Servers Connected').waitFor();
}

/** The catalogues are fetched by address: without them everything would be English, and nobody would be told. */
async function readGerman(page: Page) {
  await page.getByRole('heading').first().waitFor();
  assert.equal(await page.evaluate("KZ._('Close')"), 'Schließen', 'The German texts are missing.');
}

try {
  for (const [name, viewport] of Object.entries(SIZES))
    await visit(name, { viewport, locale: 'en-US' }, getStarted);
  await visit('german', { viewport: SIZES.phone, locale: 'de-DE' }, readGerman);
} finally {
  await close();
  await demo.stop();
}

for (const problem of problems) console.error(problem);
console.log(`Built application: ${problems.length === 0 ? 'no problems' : `${problems.length} problems`}.`);
process.exit(problems.length === 0 ? 0 : 1);
