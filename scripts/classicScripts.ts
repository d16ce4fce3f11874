import { resolve } from 'node:path';
import { type BuildOptions, build, type InlineConfig, type Plugin, type PluginOption } from 'vite';

/**
 * The scripts that pages load by their names, and where each begins. As further entries of the application's build they
 * would share files with the first screen, which would then load all of the client library.
 */
const classicScripts: ReadonlyMap<string, string> = new Map([
  ['scripts/kzweb2.js', 'api-v2/global.ts'],
  ['scripts/kzweb.js', 'embedding/kzweb/index.ts'],
  ['hostcustomizations.js', 'embedding/hostCustomizations/index.ts'],
  ['scripts/servicePages/loginPage.js', 'embedding/pages/loginPage.ts'],
  ['scripts/servicePages/loginForm.js', 'embedding/pages/loginForm.ts'],
  ['scripts/servicePages/serviceLogin.js', 'embedding/pages/serviceLogin.ts'],
  ['scripts/servicePages/refreshPage.js', 'embedding/pages/refreshPage.ts'],
]);

const classicBuild = (name: string, entry: string, options: BuildOptions): InlineConfig => ({
  configFile: false,
  publicDir: false,
  build: {
    ...options,
    emptyOutDir: false,
    lib: {
      entry: resolve('www/scripts', entry),
      name: 'page', // nothing is exported, but the tool wants one
      formats: ['iife'],
      fileName: () => name,
    },
  },
});

/** Builds them all into a web root. */
export async function writeClassicScripts(
  outDir: string,
  options: BuildOptions = {},
  further: InlineConfig = {},
): Promise<void> {
  for (const [name, entry] of classicScripts) {
    await build({ ...further, ...classicBuild(name, entry, { ...options, outDir }) });
  }
}

/**
 * Builds them with the application.
 *
 * @param plugins of these builds
 */
export function buildClassicScripts(plugins: PluginOption[]): Plugin {
  return {
    name: 'build-classic-scripts',
    apply: 'build',
    async writeBundle({ dir }) {
      const { logLevel, build: options } = this.environment.config;
      const { target, sourcemap } = options;
      await writeClassicScripts(dir ?? options.outDir, { target, sourcemap }, { logLevel, plugins });
    },
  };
}

/** Builds each anew whenever a page asks the development server for it. */
export function serveClassicScripts(): Plugin {
  return {
    name: 'serve-classic-scripts',
    apply: 'serve',
    configureServer({ middlewares }) {
      middlewares.use(async ({ url = '' }, response, next) => {
        const name = url.slice(1).replace(/\?.*/, '');
        const entry = classicScripts.get(name);
        if (!entry) return next();
        try {
          const options = { write: false, minify: false, sourcemap: 'inline' } as const;
          const built = await build({ ...classicBuild(name, entry, options), logLevel: 'warn' });
          const [chunk] = [built].flat().flatMap((result) => ('output' in result ? result.output : []));
          response.setHeader('Content-Type', 'text/javascript');
          response.end(chunk?.type === 'chunk' ? chunk.code : '');
        } catch (error) {
          next(error);
        }
      });
    },
  };
}
