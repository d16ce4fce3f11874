/*
 * Builds a fixed list of HTML pages with Vite into a cache folder and serves the result until the
 * caller closes the server.
 */
import { resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import { build, preview } from 'vite';
import { buildClassicScripts } from '../scripts/classicScripts.ts';

/**
 * Relative to the working directory, so the process has to start at the root of the repository.
 */
const ROOT = resolve('bench/pages');
const PAGES = [
  'index.html',
  'doors/channel.html',
  'doors/page.html',
  'events/player.html',
  'lists/page.html',
  'settings/backup.html',
  'video/players.html',
  'video/bare.html',
  'video/cameras.html',
];
const OUTPUT = resolve('node_modules/.cache/bench');

/** Serves the benchmark's pages, built as the client is shipped: development code is several times slower. */
export async function servePages(): Promise<{ url: string; close(): Promise<void> }> {
  const options = { configFile: false, root: ROOT, logLevel: 'warn' } as const;
  const input = PAGES.map((page) => resolve(ROOT, page));
  await build({
    ...options,
    plugins: [react(), buildClassicScripts([])],
    build: { outDir: OUTPUT, emptyOutDir: true, rollupOptions: { input } },
  });
  // Needs the same output folder as the build. Port 0 lets the system pick a free one.
  const server = await preview({ ...options, build: { outDir: OUTPUT }, preview: { port: 0 } });
  return { url: server.resolvedUrls?.local[0] ?? '', close: () => server.close() };
}
