import { cp } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import type { Page } from 'playwright';
import { expect, onTestFinished } from 'vitest';
import type { DemoService } from '../../demo/DemoService';
import { writeClassicScripts } from '../../scripts/classicScripts';
import { builtPages } from './builtPages';

/** The scripts and style sheets of the web service's own pages. */
const getPages = builtPages((folder) =>
  Promise.all([
    writeClassicScripts(folder, { minify: false }, { logLevel: 'warn' }),
    cp(resolve('www/css'), join(folder, 'css'), { recursive: true }),
  ]),
);

/** A page in a browser that has never seen the web service. Whatever is not caught there fails the test. */
export async function openPage(demo: DemoService): Promise<Page> {
  const { folder, browser } = getPages();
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
