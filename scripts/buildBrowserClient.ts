import { resolve } from 'node:path';
import { type BuildOptions, build, type InlineConfig, type Plugin, type PluginOption } from 'vite';
import { refuseOldBrowsers } from './browsers/refuseOldBrowsers.ts';
import { importSafely } from './importSafely.ts';
import { leaveOutUnused } from './leaveOutUnused.ts';

/**
 * How the browser client is built, which web services serve from any of their directories: its page goes to the top of the
 * folder, and all else into `advanced/`.
 */
export const browserClientBuild = (
  dir: string,
  options: Pick<BuildOptions, 'target' | 'sourcemap' | 'minify'>,
  plugins: PluginOption[] = [],
): InlineConfig => ({
  configFile: false,
  root: resolve('www'),
  base: './',
  publicDir: false,
  plugins: [importSafely(), refuseOldBrowsers('compatibilityError.html?err=2&beside'), plugins],
  build: {
    ...options,
    outDir: dir,
    emptyOutDir: false,
    assetsDir: 'advanced',
    modulePreload: { polyfill: false }, // the page itself preloads no module
    rollupOptions: {
      ...leaveOutUnused('/api-v2/'),
      input: resolve('www/advanced.html'),
    },
  },
});

/**
 * Builds the browser client into the web root. As one more page of the application's build, both would share files, and
 * neither could be weighed by itself.
 *
 * @param plugins of this build
 */
export function buildBrowserClient(plugins: PluginOption[]): Plugin {
  return {
    name: 'build-browser-client',
    apply: 'build',
    async writeBundle({ dir }) {
      const { logLevel, build: options } = this.environment.config;
      const { target, sourcemap } = options;
      const client = browserClientBuild(dir ?? options.outDir, { target, sourcemap }, plugins);
      await build({ ...client, logLevel });
    },
  };
}
