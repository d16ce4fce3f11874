import { cp } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import type { BrowserContext, BrowserContextOptions, Page } from 'playwright';
import { build } from 'vite';
import { expect, onTestFinished } from 'vitest';
import { DemoService } from '../../../demo/DemoService';
import type { DemoOptions } from '../../../demo/steering';
import { browserClientBuild } from '../../../scripts/buildBrowserClient';
import { writeClassicScripts } from '../../../scripts/classicScripts';
import { builtPages } from '../builtPages';

/** The client as it stands, with the scripts of the pages that lead to it. */
const getPages = builtPages((folder) =>
  Promise.all([
    writeClassicScripts(folder, { minify: false }, { logLevel: 'warn' }),
    build({ ...browserClientBuild(folder, { minify: false, sourcemap: 'inline' }), logLevel: 'warn' }),
    cp(resolve('www/locale'), join(folder, 'locale'), { recursive: true }),
  ]),
);

export type Client = {
  demo: DemoService;
  page: Page;
  /** Opens the client in another tab of the same browser. */
  openTab(address?: string): Promise<Page>;
  /** Opens it in a browser that has never seen it. */
  openElsewhere(address?: string): Promise<Page>;
};

export type ClientOptions = DemoOptions & {
  /** What stands behind the page's path, such as "#eyJ…" or "?a=b". */
  address?: string;
  browser?: BrowserContextOptions;
  /** Does something to the demo web service before the page asks it for anything. */
  prepare?: (demo: DemoService) => void;
};

/**
 * Opens the browser client, which a demo web service of the running test serves from a directory. Whatever goes wrong in a
 * page without being caught fails the test, and so does a message handler that fails.
 */
export async function openClient(options: ClientOptions = {}): Promise<Client> {
  const { address = '', browser: contextOptions, prepare: prepareDemo, ...demoOptions } = options;
  const { folder, browser } = getPages();
  const demo = await DemoService.start({ directory: 'video/', ...demoOptions });
  onTestFinished(() => demo.stop());
  demo.setWebRoot(folder);
  demo.setNaturalEvents(false);
  prepareDemo?.(demo);

  const errors: string[] = [];
  const open = async (behind: string, context: BrowserContext) => {
    const page = await context.newPage();
    page.on('pageerror', ({ stack, message }) => errors.push(stack ?? message));
    await page.goto(`${demo.url}advanced.web${behind}`);
    return page;
  };
  const context = await browser.newContext(contextOptions);
  const contexts = [context];
  onTestFinished(async () => {
    await Promise.all(contexts.map((opened) => opened.close()));
    expect(errors).toEqual([]);
  });
  return {
    demo,
    page: await open(address, context),
    openTab: (behind = '') => open(behind, context),
    async openElsewhere(behind = '') {
      const other = await browser.newContext(contextOptions);
      contexts.push(other);
      return open(behind, other);
    },
  };
}
