import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, chromium } from 'playwright';
import { beforeAll } from 'vitest';
import { findChromiumShell } from '../../scripts/chromium.mjs';

type BuiltPages = { folder: string; browser: Browser };

/**
 * Builds what a page consists of into a folder of its own, once for the tests of one file, and starts a browser for all of them.
 * That happens before the tests, so that the first one has as much time as the others.
 */
export function builtPages(build: (folder: string) => Promise<unknown>): () => BuiltPages {
  let built: BuiltPages | undefined;
  beforeAll(async () => {
    const folder = await mkdtemp(join(tmpdir(), 'pages-'));
    const [browser] = await Promise.all([
      chromium.launch({ executablePath: findChromiumShell() }),
      build(folder),
    ]);
    built = { folder, browser };
    return async () => {
      await browser.close();
      await rm(folder, { recursive: true });
    };
  });
  return () => {
    if (!built) throw new Error('The pages are there for tests alone.');
    return built;
  };
}
