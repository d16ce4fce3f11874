import { resolve } from 'node:path';
import { build, type Plugin, type PluginOption } from 'vite';

/**
 * Builds the browser client, which web services serve from any of their directories, into the web root: its page beside
 * the others, and all else into `advanced/`. As one more page of the application's build, both would share files, and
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
      await build({
        configFile: false,
        root: resolve('www'),
        base: './',
        publicDir: false,
        logLevel,
        plugins,
        build: {
          target: options.target,
          sourcemap: options.sourcemap,
          outDir: dir,
          emptyOutDir: false,
          assetsDir: 'advanced',
          rollupOptions: {
            // What the client library merely offers in its index must not come along for that.
            treeshake: { moduleSideEffects: (id) => !id.includes('/api-v2/') },
            input: resolve('www/advanced.html'),
          },
        },
      });
    },
  };
}

/**
 * While nothing is built, the tools of the other client put a script into every page. The browser client's has no use for
 * it, and allows no script that stands in the page itself.
 */
export function removeInlineScripts(): Plugin {
  return {
    name: 'remove-inline-scripts',
    apply: 'serve',
    transformIndexHtml: {
      order: 'post',
      handler: (html, { path }) =>
        path.startsWith('/advanced') ? html.replace(/<script type="module">[\s\S]*?<\/script>/g, '') : html,
    },
  };
}
