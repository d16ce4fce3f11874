import { chromium } from 'playwright';
import { type Plugin, preview } from 'vite';
import { findChromium } from '../../../scripts/chromium.mjs';

/** Serves what was built into a folder. */
export async function serveFolder(outDir: string, plugins: Plugin[] = []) {
  const server = await preview({
    logLevel: 'error',
    plugins,
    build: { outDir },
    preview: { host: '127.0.0.1', port: 0 },
  });
  return { address: server.resolvedUrls?.local[0] ?? '', close: () => server.close() };
}

/** The browser has a microphone of its own, and needn't ask whether an application may use it. */
const MICROPHONE = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];

/**
 * Serves it, and starts a browser to open it with.
 * @param habits further switches of that browser, by which it does as those on real devices
 */
export async function serveBuild(outDir: string, habits: readonly string[] = []) {
  const { address, close } = await serveFolder(outDir);
  const browser = await chromium.launch({ executablePath: findChromium(), args: [...MICROPHONE, ...habits] });
  return { address, browser, close: () => Promise.all([browser.close(), close()]) };
}

export type ServedBuild = Awaited<ReturnType<typeof serveBuild>>;
