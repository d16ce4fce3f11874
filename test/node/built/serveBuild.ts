import { chromium } from 'playwright';
import { preview } from 'vite';
import { findChromium } from '../../../scripts/chromium.mjs';

/** Serves what was built into a folder, and starts a browser to open it with. */
export async function serveBuild(outDir: string) {
  const server = await preview({
    logLevel: 'error',
    build: { outDir },
    preview: { host: '127.0.0.1', port: 0 },
  });
  const browser = await chromium.launch({ executablePath: findChromium() });
  return {
    address: server.resolvedUrls?.local[0] ?? '',
    browser,
    close: () => Promise.all([browser.close(), server.close()]),
  };
}

export type ServedBuild = Awaited<ReturnType<typeof serveBuild>>;
