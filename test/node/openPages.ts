import { cp, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright';
import { afterAll, expect, onTestFinished } from 'vitest';
import type { DemoService } from '../../demo/DemoService';
import { findChromium } from '../../scripts/chromium.mjs';
import { writeClassicScripts } from '../../scripts/classicScripts';

/** The scripts and style sheets of the web service's own pages, built anew for the tests of one file, and a browser. */
const prepare = (() => {
  let prepared: Promise<{ folder: string; browser: Browser }> | undefined;
  afterAll(async () => {
    const { folder, browser } = (await prepared) ?? {};
    await browser?.close();
    if (folder) await rm(folder, { recursive: true });
  });
  return () => {
    prepared ??= (async () => {
      const folder = await mkdtemp(join(tmpdir(), 'pages-'));
      const [browser] = await Promise.all([
        chromium.launch({ executablePath: findChromium() }),
        writeClassicScripts(folder, { minify: false }, { logLevel: 'warn' }),
        cp(resolve('www/css'), join(folder, 'css'), { recursive: true }),
      ]);
      return { folder, browser };
    })();
    return prepared;
  };
})();

/** A page in a browser that has never seen the web service. Whatever is not caught there fails the test. */
export async function openPage(demo: DemoService): Promise<Page> {
  const { folder, browser } = await prepare();
  demo.setWebRoot(folder);
  demo.setNaturalEvents(false);
  const context = await browser.newContext();
  const page = await context.newPage();
  const errors: string[] = [];
  page.on('pageerror', ({ stack, message }) => errors.push(stack ?? message));
  onTestFinished(async () => {
    await context.close();
    expect(errors).toEqual([]);
  });
  return page;
}
