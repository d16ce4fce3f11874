/** Serves the built application and a demo web service, and opens them as a newcomer would. Any console error fails. */
import assert from 'node:assert/strict';
import { resolve } from 'node:path';
import type { BrowserContextOptions, Page } from 'playwright';
import { answerInternet } from './built/answerInternet';
import { checkAccessibility } from './built/checkAccessibility';
import { clickByTaps, TOUCH_SCREEN } from './built/hands';
import { getStarted, SIZES, type Visitor } from './built/newcomer';
import { serveBuild } from './built/serveBuild';
import { button, title } from './built/user';
import { makeWitness, seeMoving, startNumberedDemo } from './witness';

// The client asks by HTTPS first, and also by HTTP if that takes a while. A browser counts every try that fails as an error.
const demo = await startNumberedDemo({ protocol: 'https', recorders: ['northGate'] });
const { address, browser, close } = await serveBuild(resolve('dist'));
const problems: string[] = [];

const isTry = (url: string) => url.startsWith(demo.url.replace('https:', 'http:'));

/** A report on the user, by its address. */
const isReport = (url: string) => new URL(url).hostname.startsWith('statistics.');

/** Gives how many reports on the user have left. */
async function visit(name: string, options: BrowserContextOptions, use: (page: Page) => Promise<void>) {
  const context = await browser.newContext({ ...options, ignoreHTTPSErrors: true });
  const asked = await answerInternet(context);
  await context.addInitScript(await makeWitness());
  const page = await context.newPage();
  if (options.hasTouch) clickByTaps(page);
  page.on('console', (message) => {
    if (message.type() === 'error' && !isTry(message.location().url))
      problems.push(`${name}: ${message.text()}`);
  });
  page.on('pageerror', (error) => problems.push(`${name}: ${error.stack ?? error.message}`));
  await page.goto(address);
  await use(page).catch(async (error) =>
    problems.push(`${name}: ${error.stack}\nThe page shows:\n${await page.locator('body').ariaSnapshot()}`),
  );
  await context.close();
  return asked.filter(isReport).length;
}

const visitorOf = (page: Page, size: string): Visitor => ({
  seeTitle: (name) => title(page, name).waitFor(),
  see: (text) => page.getByText(text, { exact: true }).waitFor(),
  tap: (name) => button(page, name).click(),
  seeMoving: (camera) => seeMoving(page, camera),
  async choose(entry) {
    const drawer = page.getByRole('navigation');
    await drawer.getByText(entry, { exact: true }).click();
    await drawer.waitFor({ state: 'hidden' }); // a button of the page may have the name of the entry
  },
  type: (field, text) => page.getByLabel(field, { exact: true }).fill(text),
  reload: async () => void (await page.reload()),
  async comeBack() {
    await page.goto(`${address}compatibilityError.html`);
    await page.goto(address);
  },
  async look(name) {
    await checkAccessibility(page);
    if (process.env.SCREENSHOTS)
      await page.screenshot({ path: `${process.env.SCREENSHOTS}/${size}-${name}.png` });
  },
});

/** The catalogues are fetched by address: without them everything would be English, and nobody would be told. */
async function readGerman(page: Page) {
  await page.getByRole('heading').first().waitFor();
  assert.equal(await page.evaluate("KZ._('Close')"), 'Schließen', 'The German texts are missing.');
}

/** Whoever allows it is reported: so a report on those who decline would be seen, too. */
async function allowReports(page: Page) {
  const report = page.waitForRequest((request) => isReport(request.url()));
  await button(page, 'Allow').click();
  await report;
}

try {
  for (const [name, viewport] of Object.entries(SIZES)) {
    const screen = name === 'desktop' ? {} : TOUCH_SCREEN;
    const reports = await visit(name, { ...screen, viewport, locale: 'en-US' }, (page) =>
      getStarted(visitorOf(page, name), new URL(demo.url).host, name),
    );
    if (reports > 0) problems.push(`${name}: The user has declined, and was reported all the same.`);
  }
  await visit('statistics', { viewport: SIZES.phone, locale: 'en-US' }, allowReports);
  await visit('german', { viewport: SIZES.phone, locale: 'de-DE' }, readGerman);
} finally {
  await close();
  await demo.stop();
}

for (const problem of problems) console.error(problem);
console.log(`Built application: ${problems.length === 0 ? 'no problems' : `${problems.length} problems`}.`);
process.exit(problems.length === 0 ? 0 : 1);
