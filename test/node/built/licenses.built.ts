/** Reads what the application says of the libraries of others, from a file address as in a phone's web view. */
import { readdirSync, readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { uniq } from 'es-toolkit';
import { chromium, type Page } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import { findChromium } from '../../../scripts/chromium.mjs';
import { checkAccessibility } from './checkAccessibility';
import { clickByTaps, TOUCH_SCREEN } from './hands';
import { button, enterAddress, title } from './user';

/**
 * Resolved against the working directory, so the tests have to run from the directory that holds
 * `dist`, after a build has filled it.
 */
const BUILD = resolve('dist');

/**
 * `path` is relative to the build. One text can stand for several libraries, and the page names
 * its button and its title by all of `libs`, joined with a comma and a space.
 */
type Entry = { path: string; libs: string[] };
const readEntries = (): Entry[] => JSON.parse(readFileSync(join(BUILD, 'licenses/index.json'), 'utf8'));

/** The libraries whose code the source maps find in the scripts. The style sheets have no such maps. */
function listBundled(): string[] {
  const maps = readdirSync(BUILD, { recursive: true, encoding: 'utf8' }).filter((file) =>
    file.endsWith('.map'),
  );
  const sources = maps.flatMap((map): string[] => JSON.parse(readFileSync(join(BUILD, map), 'utf8')).sources);
  return uniq(sources.flatMap((source) => source.match(/.*\/node_modules\/((?:@[^/]+\/)?[^/]+)/)?.[1] ?? []));
}

async function openFromFile(): Promise<Page> {
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: ['--allow-file-access-from-files'],
  });
  onTestFinished(() => browser.close());
  const page = await browser.newPage({
    ...TOUCH_SCREEN,
    locale: 'en-US',
    viewport: { width: 1024, height: 768 },
    reducedMotion: 'reduce',
  });
  clickByTaps(page);
  await page.goto(pathToFileURL(join(BUILD, 'index.html')).href);
  return page;
}

test('the list of licences names the libraries that are bundled, and no others', () => {
  // Not made unique, unlike the bundled ones: a library that stands in two entries fails the
  // comparison.
  const listed = readEntries().flatMap(({ libs }) => libs);
  expect(listed.sort()).toEqual(listBundled().sort());
});

test('each licence can be read', async () => {
  const page = await openFromFile();
  // A page from a file address does not share an origin with the demo, hence `anyOrigin`.
  const demo = await DemoService.start({ anyOrigin: true });
  onTestFinished(() => demo.stop());
  await button(page, 'Decline').click();
  await enterAddress(page, new URL(demo.url).host);
  await button(page, 'LOGIN').click();
  await button(page, 'Menu').click();
  await page.getByRole('navigation').getByText('About', { exact: true }).click();
  await title(page, 'About').waitFor();
  await checkAccessibility(page);
  await button(page, 'Open Source Software').click();
  await title(page, 'Open Source Software').waitFor();
  await checkAccessibility(page);

  // Nothing goes back between two licences, so the list has to stay within reach while one of them
  // is open.
  for (const { path, libs } of readEntries()) {
    await button(page, libs.join(', ')).click();
    await title(page, libs.join(', ')).waitFor();
    await expect.poll(() => page.locator('pre').textContent()).toBe(readFileSync(join(BUILD, path), 'utf8'));
  }
  await checkAccessibility(page);
  // A single step back has to lead to the list, however many licences were opened before.
  await button(page, 'Back').click();
  await title(page, 'Open Source Software').waitFor();
});
