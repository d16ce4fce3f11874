import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, chromium } from 'playwright';
import { afterAll } from 'vitest';
import { findChromium } from '../../scripts/chromium.mjs';

type BuiltPages = { folder: string; browser: Browser };

/**
 * Builds what a page consists of into a folder of its own, once for the tests of one file, and starts a browser for all of them.
 * @param build when the first test asks for it
 */
export function builtPages(build: (folder: string) => Promise<unknown>): () => Promise<BuiltPages> {
  let built: Promise<BuiltPages> | undefined;
  afterAll(async () => {
    const { folder, browser } = (await built) ?? {};
    await browser?.close();
    if (folder) await rm(folder, { recursive: true });
  });
  const prepare = async () => {
    const folder = await mkdtemp(join(tmpdir(), 'pages-'));
    const [browser] = await Promise.all([chromium.launch({ executablePath: findChromium() }), build(folder)]);
    return { folder, browser };
  };
  return () => {
    built ??= prepare();
    return built;
  };
}
