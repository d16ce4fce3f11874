import { resolve } from 'node:path';
import { build, type Plugin, type PluginOption } from 'vite';

/**
 * Builds the client library for host pages, which load it by its name. As one more entry of the application's build
 * it would share its script with the first screen, which would then load all of the library.
 *
 * @param plugins of this build
 */
export function buildClientLibrary(plugins: PluginOption[]): Plugin {
  return {
    name: 'build-client-library',
    apply: 'build',
    async writeBundle({ dir }) {
      const { logLevel, build: options } = this.environment.config;
      await build({
        configFile: false,
        publicDir: false,
        logLevel,
        plugins,
        build: {
          target: options.target,
          sourcemap: options.sourcemap,
          outDir: dir,
          emptyOutDir: false,
          lib: {
            entry: resolve('www/scripts/api-v2/global.ts'),
            name: 'KZWEB2',
            formats: ['iife'],
            fileName: () => 'scripts/kzweb2.js',
          },
        },
      });
    },
  };
}
