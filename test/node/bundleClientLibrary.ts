import { readdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { build, normalizePath, type Plugin, type Rolldown } from 'vite';

const LIBRARY = resolve('www/scripts/api-v2');

/** These act when they load, so they stay files of their own, as the tests do. */
const UNBUNDLED = /\.test\.ts$|^(global|hostCustomisations)\.ts$/;

/**
 * Serves the client library to the browser tests as one file, since every test file loads all its modules anew. Each
 * module can still be imported by its path: it then only hands on its part of the bundle, so nothing exists twice.
 */
export function bundleClientLibrary(): Plugin {
  let bundling: Promise<Map<string, Rolldown.OutputChunk>> | undefined;
  const findChunk = async (id: string) => {
    if (!id.startsWith(normalizePath(LIBRARY))) return undefined;
    bundling ??= bundle();
    return (await bundling).get(id);
  };
  return {
    name: 'bundle-client-library',
    enforce: 'pre',
    // While Vitest watches for changes, the bundle would not follow them.
    apply: () => process.argv.includes('run'),
    resolveId: (source) =>
      source.endsWith('./library.js') ? normalizePath(join(LIBRARY, 'library.js')) : null,
    async load(id) {
      const chunk = await findChunk(id);
      return chunk && { code: chunk.code, map: chunk.map };
    },
  };
}

/** Gives the chunks by the paths of the files that they stand for. */
async function bundle(): Promise<Map<string, Rolldown.OutputChunk>> {
  const files = readdirSync(LIBRARY, { recursive: true, encoding: 'utf8' })
    .map(normalizePath)
    .filter((file) => file.endsWith('.ts') && !UNBUNDLED.test(file));
  const entry = Object.fromEntries(files.map((file) => [file, join(LIBRARY, file)]));
  const built = await build({
    configFile: false,
    logLevel: 'warn',
    build: {
      write: false,
      minify: false,
      sourcemap: 'hidden',
      outDir: LIBRARY, // nothing is written, but the source map names its files from here
      lib: { entry, formats: ['es'] },
      rollupOptions: {
        external: /^@brinmoor\/chain\b/, // what waits, and for whom, is known to the clients as well
        output: {
          entryFileNames: '[name]',
          chunkFileNames: '[name].js',
          codeSplitting: { groups: [{ name: 'library' }] },
        },
      },
    },
  });
  const output = [built].flat().flatMap((result) => ('output' in result ? result.output : []));
  const chunks = output.filter((file) => file.type === 'chunk');
  return new Map(chunks.map((chunk) => [normalizePath(join(LIBRARY, chunk.fileName)), chunk]));
}
